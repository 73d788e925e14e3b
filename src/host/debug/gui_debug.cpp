#include "host/debug/gui_debug.h"

#include <deque>

#include "core/process_wide.h"
#include "core/scheduling/scheduler.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/gui.h"
#include "engine/log.h"
#include "engine/scene.h"

namespace TorqStage {
namespace {

constexpr std::size_t lineLimit = 21;  // as many as fit

ProcessWide<std::deque<std::string>> lines;
ProcessWide<engine::Link<GUIDebug>> instance;

}  // namespace

void GUIDebug::logString(std::string text) {
    if (!engine::Engine::isPlaying()) return;
    if (lines->size() == lineLimit) lines->pop_front();
    lines->push_back(std::move(text));
    createInstance();
}

void GUIDebug::clear() {
    lines->clear();
    createInstance();
}

void GUIDebug::logErrors() {
    engine::Log::setErrorHook([](const std::string& text) { engine::Engine::post([text] { log(text); }); });
}

void GUIDebug::createInstance() {
    if (*instance) return;
    const auto object = engine::Scene::create("_GUIDebug");
    engine::Scene::keep(object);
    *instance = object->add<GUIDebug>();
}

void GUIDebug::onGui() {
    for (const std::string& line : *lines) engine::Gui::label(line);
}

void GUIDebug::drawBounds(const Bounds& b) {
    constexpr float thickness = 0.02f;
    const auto outline = engine::Scene::create("_Bounds");
    outline->setPosition(b.centre);
    const auto line = [&](Vector3 middle, Vector2 size) {
        const auto side = engine::Scene::create("side", outline);
        side->setLocalPosition(middle);
        const auto picture = side->add<engine::SpriteRenderer>();
        picture->setSprite(engine::Sprite::named("basic/white"));
        picture->setSize(size);
        picture->setColour({1, 0, 0, 1});
    };
    for (const float end : {-1.0f, 1.0f}) {
        line({0, end * b.extents.y}, {2 * b.extents.x, thickness});
        line({end * b.extents.x, 0}, {thickness, 2 * b.extents.y});
    }
    SchedulerFactory::getScheduler()->addFrameNumberSchedule(1, [outline] { engine::Scene::destroy(outline); });
}

}  // namespace TorqStage
