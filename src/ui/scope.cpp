#include "ui/scope.h"

#include <algorithm>
#include <limits>

#include "core/log_util.h"
#include "engine/log.h"
#include "events/failures.h"
#include "observable/bulk_change_extension.h"
#include "observable/map/key_mapped_map.h"
#include "ui/ui_controller.h"

namespace TorqStage::UI {

OnElementCallback ComponentScope::getCallback(const std::string& key) const {
    const Value value = getProperty(key);
    return value.empty() ? OnElementCallback() : value.get<OnElementCallback>();
}

// Whoever watches holds it; the list only knows it. Screens have thousands of them, so it is a single object.
struct PropertyChangeBroadcaster::Watch final : Registration {
    Watch(std::shared_ptr<List> list, Watcher watcher) : list(std::move(list)), watcher(std::move(watcher)) {
        this->list->watches.push_back(this);
    }
    ~Watch() override { unregister(); }
    void unregister() override {
        const auto from = std::exchange(list, nullptr);
        if (!from) return;
        const auto at = std::find(from->watches.begin(), from->watches.end(), this);
        if (from->telling)
            *at = nullptr;
        else
            from->watches.erase(at);
        const Watcher ended = std::exchange(watcher, nullptr);
    }
    std::shared_ptr<List> list;
    Watcher watcher;
};

Ref<Registration> PropertyChangeBroadcaster::monitorProperty(const std::string& key, Watcher watcher) {
    auto& list = lists_[key];
    if (!list) list = std::make_shared<List>();
    return std::make_shared<Watch>(list, std::move(watcher));
}

void PropertyChangeBroadcaster::issueChange(const std::string& key, const Value& value) {
    const auto at = lists_.find(key);
    if (at == lists_.end()) return;
    const auto list = at->second;  // a watcher may destroy the scope
    Failures failures;
    ++list->telling;
    for (std::size_t i = 0; i < list->watches.size(); ++i)
        if (const Watch* watch = list->watches[i]) failures.attempt([&] { watch->watcher(value); });
    auto& watches = list->watches;
    if (--list->telling == 0) watches.erase(std::remove(watches.begin(), watches.end(), nullptr), watches.end());
    failures.rethrow();
}

std::vector<std::string> PropertyChangeBroadcaster::monitoredKeys() const {
    std::vector<std::string> keys;
    for (const auto& [key, list] : lists_)
        if (!list->watches.empty()) keys.push_back(key);
    return keys;
}

void TorqScope::setProperty(const Ref<PropertySource>& map) {
    bound_ = map;
    following_ = BulkChangeExtension::register_(
        *map, [this](const std::string& key, const Value& value) { tell(key, value); },
        [](const std::string&, const Value&) {},
        [this](const std::string& key, const Value& value, const Value&) { tell(key, value); });
    std::vector<std::string> present;
    for (const auto& [key, value] : *map) present.push_back(key);
    Failures failures;
    for (const std::string& key : present) {
        if (bound_ != map) break;  // a watcher bound another model
        // A watcher may have answered by writing, so each value is read when its turn comes.
        if (const Value* now = map->tryGetValue(key))
            failures.attempt([&, value = *now] { broadcaster_.issueChange(key, value); });
    }
    failures.rethrow();
}

void TorqScope::tell(const std::string& key, const Value& value) {
    if (!destroyed()) broadcaster_.issueChange(key, value);
}

void TorqScope::setProperty(const std::string& key, const Value& value) {
    if (value.empty()) return;
    own_.set(key, value);
    broadcaster_.issueChange(key, value);
}

void TorqScope::removeProperty(const std::string& key) { own_.remove(key); }

Ref<Registration> TorqScope::monitorProperty(const std::string& key, Watcher watcher) {
    auto watch = broadcaster_.monitorProperty(key, watcher);
    // A value that can't be shown is reported, and the watch goes on: the next one may be better.
    if (contains(key)) engine::guarded(this, [&] { watcher(getProperty(key)); });
    return watch;
}

Value TorqScope::getProperty(const std::string& key) const {
    if (bound_)
        if (const Value* value = bound_->tryGetValue(key)) return *value;
    const Value* value = own_.find(key);
    return value ? *value : Value();
}

std::vector<std::string> TorqScope::getKeys() const {
    std::vector<std::string> keys;
    if (bound_)
        for (const auto& [key, value] : *bound_) keys.push_back(key);
    for (const auto& [key, value] : own_) keys.push_back(key);
    return keys;
}

bool TorqScope::contains(const std::string& key) const {
    return (bound_ && bound_->containsKey(key)) || own_.contains(key);
}

void TorqScope::clear() {
    following_ = {};
    bound_ = {};
    own_.clear();
}

void TorqScope::dispose() {
    broadcaster_.dispose();
    clear();
}

void TorqScope::onDestroyed() { dispose(); }

std::vector<std::string> TorqScope::missingKeys() const {
    std::vector<std::string> missing;
    for (const std::string& key : broadcaster_.monitoredKeys())
        if (!contains(key)) missing.push_back(key);
    return missing;
}

void TorqNamespaceScope::onCreated() {
    if (useSceneObjectName_) Namespace_ = object().name();
    prefix_ = Namespace_.empty() ? "" : resolvePrefix(Namespace_);
    findUpstream();
}

void TorqNamespaceScope::findUpstream() {
    if (!upstreamScope_) upstreamScope_ = object().getInParents<ComponentScope>(false);
}

void TorqNamespaceScope::onStarted() {
    findUpstream();
    for (const auto& act : std::exchange(waiting_, {})) act();
}

void TorqNamespaceScope::whenUpstream(std::function<void()> act) {
    // A copy made under a pool's holder has no scope above it before it starts in its place.
    upstreamScope_ ? act() : waiting_.push_back(std::move(act));
}

void TorqNamespaceScope::setProperty(const Ref<PropertySource>& map) {
    whenUpstream([this, map] {
        const auto add = [prefix = prefix_](const std::string& key) { return prefix + key; };
        const auto strip = [prefix = prefix_](const std::string& key) {
            return key.starts_with(prefix) ? std::optional(key.substr(prefix.size())) : std::nullopt;
        };
        upstreamScope_->setProperty(
            Ref<PropertySource>(std::make_shared<KeyMappedMap<std::string, std::string, Value>>(map, add, strip)));
    });
}

void TorqNamespaceScope::setProperty(const std::string& key, const Value& value) {
    whenUpstream([this, key, value] { upstreamScope_->setProperty(prefix_ + key, value); });
}

Ref<Registration> TorqNamespaceScope::monitorProperty(const std::string& key, Watcher watcher) {
    if (upstreamScope_) return upstreamScope_->monitorProperty(prefix_ + key, std::move(watcher));
    const auto later = std::make_shared<RegistrationGroup>();
    waiting_.push_back([this, key, watcher = std::move(watcher), later = std::weak_ptr(later)] {
        if (const auto group = later.lock(); group && upstreamScope_)
            group->addRegistration(upstreamScope_->monitorProperty(prefix_ + key, watcher));
    });
    return later;
}

Value TorqNamespaceScope::getProperty(const std::string& key) const {
    return upstreamScope_ ? upstreamScope_->getProperty(prefix_ + key) : Value();
}
bool TorqNamespaceScope::contains(const std::string& key) const {
    return upstreamScope_ && upstreamScope_->contains(prefix_ + key);
}

std::vector<std::string> TorqNamespaceScope::getKeys() const {
    std::vector<std::string> keys;
    if (upstreamScope_)
        for (const std::string& key : upstreamScope_->getKeys())
            if (key.starts_with(prefix_)) keys.push_back(key.substr(prefix_.size()));
    return keys;
}

void TorqUIPanel::onStarted() {
    if (useSceneObjectName_) panelName_ = object().name();
    front_ = monitorProperty(BinderProperty::frontProperty,
                             [this](const Value&) { object().setChildIndex(std::numeric_limits<int>::max()); });
    UIController::instance()->claimPanelNamespace(panelName_, this);
}

}  // namespace TorqStage::UI
