#include "engine/component.h"

#include "core/type_name.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/scene_object.h"

namespace engine {

SceneObject& Component::object() const {
    if (!object_) throw NullReferenceError();
    return *object_;
}

void Component::setEnabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    if (!created_ || destroyed() || !object_->awake_) return;
    if (enabled) {
        object_->enable(*this);
    } else if (running_) {
        running_ = false;
        guarded(this, [&] { onDisabled(); });
    }
}

Routine Component::run(Routine routine) {
    if (destroyed() || !object_->active()) return routine;
    hasRoutines_ = true;
    return Routines::run(*this, std::move(routine));
}

std::string Component::toString() const {
    const std::string name = shortTypeName(typeid(*this));
    return object_ ? object_->path() + ":" + name : name;
}

void Component::onFixedStep(float) { unused_ |= FixedStep; }
void Component::onFrame(float) { unused_ |= FrameStep; }
void Component::onGui() { unused_ |= GuiStep; }

}  // namespace engine
