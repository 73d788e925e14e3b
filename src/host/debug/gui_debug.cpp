#include "host/debug/gui_debug.h"

#include "core/process_wide.h"
#include "engine/engine.h"
#include "engine/gui.h"
#include "engine/scene.h"

namespace TorqStage {
namespace {

constexpr std::size_t lineLimit = 21;
ProcessWide<std::vector<std::string>> lines_;
ProcessWide<engine::Link<GUIDebug>> instance;

}  // namespace

const std::vector<std::string>& GUIDebug::lines() { return *lines_; }

void GUIDebug::logString(const std::string& text) {
    if (!engine::Engine::isPlaying()) return;
    if (lines_->size() == lineLimit) lines_->erase(lines_->begin());
    lines_->push_back(text);
    createInstance();
}

void GUIDebug::clear() {
    lines_->clear();
    createInstance();
}

void GUIDebug::createInstance() {
    if (*instance) return;
    const auto object = engine::Scene::create("_GUIDebug");
    engine::Scene::keep(object);
    *instance = object->add<GUIDebug>();
}

void GUIDebug::onGui() {
    for (const std::string& line : *lines_) engine::Gui::label(line);
}

}  // namespace TorqStage
