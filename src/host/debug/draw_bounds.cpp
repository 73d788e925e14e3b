#include "host/debug/draw_bounds.h"

#include "core/scheduling/scheduler.h"
#include "engine/graphic.h"
#include "engine/scene.h"

namespace TorqStage {

void drawBounds(const Bounds& b) {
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
