#include "host/debug/debug_util.h"

#include "core/process_wide.h"
#include "core/scheduling/scheduler.h"
#include "engine/graphic.h"
#include "engine/scene.h"

namespace TorqStage {
namespace {

struct Sphere {
    engine::Link<engine::SceneObject> object;
    TaskCancelAction hide;
};
struct Spheres {
    std::map<std::string, Sphere> byColour;
    Vector3 scale{0.5f, 0.5f, 0.5f};
};
ProcessWide<Spheres> spheres;

}  // namespace

void DebugUtil::setGlobalScale(Vector3 scale) { spheres->scale = scale; }

void DebugUtil::showSphereAt(Vector3 position, Colour color, int expireFrames) {
    showSphereAt(position, color, spheres->scale, expireFrames);
}

void DebugUtil::showSphereAt(Vector3 position, Colour color, Vector3 scale, int expireFrames,
                             const Quaternion& rotation) {
    Sphere& sphere = spheres->byColour[color.toString()];
    if (!sphere.object) {
        sphere.object = engine::Scene::create("debuggingSphere_" + color.toString());
        engine::Scene::keep(sphere.object);
        const auto disc = sphere.object->add<engine::SpriteRenderer>();
        disc->setSprite(engine::Sprite::named("basic/disc"));
        disc->setColour(color);
    }
    sphere.hide.dispatch();
    sphere.object->setLocalScale(scale);
    sphere.object->setPosition(position);
    sphere.object->setRotation(rotation);
    sphere.object->setActive(true);
    if (expireFrames < 1) return;
    sphere.hide = SchedulerFactory::getScheduler()->addFrameNumberSchedule(expireFrames, [object = sphere.object] {
        if (object) object->setActive(false);
    });
}

}  // namespace TorqStage
