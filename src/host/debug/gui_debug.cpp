#include "host/debug/gui_debug.h"

#include "engine/gui.h"
#include "engine/log.h"
#include "engine/scene.h"

namespace TorqStage {

constexpr std::size_t lineLimit = 21;  // as many as fit

void GUIDebug::show() {
    if (engine::Scene::find("_GUIDebug")) return;
    const auto object = engine::Scene::create("_GUIDebug");
    engine::Scene::keep(object);
    object->add<GUIDebug>();
}

void GUIDebug::onGui() {
    for (const std::string& line : engine::Log::last(engine::Log::Level::Error, lineLimit)) engine::Gui::label(line);
}

}  // namespace TorqStage
