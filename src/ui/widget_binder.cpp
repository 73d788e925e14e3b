/*
 * Ties a binder to the scope above it. Starting looks up the scope and then registers the watches
 * there, so the order in onStarted matters. Callbacks to the model go through the same scope.
 * Sounds take another path, through one audio manager held for the whole process.
 */
#include "ui/widget_binder.h"

#include "core/process_wide.h"
#include "engine/log.h"

namespace TorqStage::UI {
namespace {

ProcessWide<Ref<IAudioManager>> audioManager;

}  // namespace

engine::Link<ComponentScope> WidgetBinder::findScope() {
    if (!myScope_) myScope_ = object().getInParents<ComponentScope>();
    if (!myScope_) engine::Log::error("Scope not found, " + toString());
    return myScope_;
}

void WidgetBinder::onStarted() {
    findScope();
    monitorProperties();
}

void WidgetBinder::monitorProperties() {
    if (canSetActive_)
        watch<bool>(BinderProperty::enabledProperty, [this](bool enabled) { changeSceneObjectEnabled(enabled); });
}

void WidgetBinder::monitorProperty(const std::string& propertyName, Watcher watcher) {
    // An empty name means there is nothing to watch and is no error, while a missing scope is
    // logged and leaves the property unwatched.
    if (propertyName.empty()) return;
    if (!myScope_) return engine::Log::error("Scope is null!", &object());
    // The list owns the registration; unmonitorAllProperties ends the watch by clearing it.
    watches_.push_back(myScope_->monitorProperty(propertyName, std::move(watcher)));
}

void WidgetBinder::changeSceneObjectEnabled(bool enabled) {
    if (object().activeSelf() != enabled) object().setActive(enabled);
}

void WidgetBinder::markRestart() {
    shouldRestart_ = true;
    unmonitorAllProperties();
}

void WidgetBinder::restart() {
    // The flag is cleared before onStarted runs, so a second restart without a new markRestart
    // does nothing.
    if (std::exchange(shouldRestart_, false)) onStarted();
}

void WidgetBinder::callBack(const std::string& key, const Arguments& arguments) {
    if (!myScope_) return;
    const Ref<Object> self = shared_from_this();
    if (const OnElementCallback callback = myScope_->getCallback(key)) callback(self, arguments);
}

void WidgetBinder::throwWrongKind(const std::string& key, const Value& value, const std::string& wanted) const {
    throw TypeCastError("The property \"" + key + "\" of " + (myScope_ ? myScope_->toString() : "no scope") + " is " +
                        value.kind() + ", not " + wanted);
}

void WidgetAudioManager::setAudioManager(Ref<IAudioManager> manager) { *audioManager = std::move(manager); }
void WidgetAudioManager::playOneShot(const std::string& eventId) {
    // Without a manager, or with an empty id, the call is silent.
    if (*audioManager && !eventId.empty()) (*audioManager)->playOneShot(eventId);
}

}  // namespace TorqStage::UI
