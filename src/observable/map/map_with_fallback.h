#pragma once

#include <optional>

#include "observable/map/mutable_map.h"
#include "observable/seq/concated_seq.h"

namespace TorqEngine {
inline namespace observable {

// A child map and what its parent holds for the keys that the child lacks. A key that passes from one to the other is
// an update.
template <class K, class V>
class MapWithFallback final : public MapMutation<K, V> {
public:
    MapWithFallback(Ref<Map<K, V>> child, Ref<Map<K, V>> parent)
        : child_(std::move(child)), parent_(std::move(parent)) {
        for (const auto& [key, value] : *parent_)
            if (!child_->containsKey(key)) inherited_->add(key, value);
        childRegistration_ = BulkChangeExtension::register_(
            *child_, bind(this, &MapWithFallback::handleChildAdded), bind(this, &MapWithFallback::handleChildRemoved),
            [this](const K& key, const V& value, const V& old) { this->events.onUpdate(key, value, old); });
        parentRegistration_ = BulkChangeExtension::register_(*parent_, bind(this, &MapWithFallback::handleParentAdded),
                                                             bind(this, &MapWithFallback::handleParentRemoved),
                                                             bind(this, &MapWithFallback::handleParentUpdated));
    }

    const V* tryGetValue(const K& key) const override {
        const V* value = child_->tryGetValue(key);
        return value ? value : inherited_->tryGetValue(key);
    }
    int count() const override { return child_->count() + inherited_->count(); }
    MapWalk<K, V> begin() const override { return chained(child_->begin(), inherited_->begin()); }

protected:
    Ref<Object> entryList(EntryPart part, MakeEntryList<K, V>) override {
        if (part != EntryPart::values) throwListNotSupported();
        if (!values_)
            values_ =
                std::make_unique<ConcatedSeq<V>>(std::vector<Ref<Seq<V>>>{child_->values(), inherited_->values()});
        return partOf(this->shared_from_this(), values_.get());
    }

private:
    void handleChildAdded(const K& key, const V& value) {
        const V* hidden = inherited_->tryGetValue(key);
        if (!hidden) return this->events.onAdd(key, value);
        const V old = *hidden;
        change([&] { inherited_->remove(key); }, [&] { this->events.onUpdate(key, value, old); });
    }
    void handleChildRemoved(const K& key, const V& old) {
        const V* uncovered = parent_->tryGetValue(key);
        if (!uncovered) return this->events.onRemove(key, old);
        const V value = *uncovered;
        change([&] { inherited_->upsert(key, value); }, [&] { this->events.onUpdate(key, value, old); });
    }
    // Where both maps are views of one, the child may have handed the key over before the parent tells of it.
    void handleParentAdded(const K& key, const V& value) {
        if (child_->containsKey(key)) return;
        const V* known = inherited_->tryGetValue(key);
        const std::optional<V> old = known ? std::optional<V>(*known) : std::nullopt;
        change([&] { inherited_->upsert(key, value); },
               [&] { old ? this->events.onUpdate(key, value, *old) : this->events.onAdd(key, value); });
    }
    void handleParentRemoved(const K& key, const V& old) {
        if (!inherited_->containsKey(key)) return;
        change([&] { inherited_->remove(key); }, [&] { this->events.onRemove(key, old); });
    }
    void handleParentUpdated(const K& key, const V& value, const V&) { handleParentAdded(key, value); }
    // A listener of `values` that throws keeps nobody from hearing of the change.
    template <class Edit, class Tell>
    void change(const Edit& edit, const Tell& tell) {
        Failures failures;
        failures.attempt(edit);
        failures.attempt(tell);
        failures.rethrow();
    }

    Ref<Map<K, V>> child_;
    Ref<Map<K, V>> parent_;
    Ref<MutableMap<K, V>> inherited_ = make<MutableMap<K, V>>();
    std::unique_ptr<ConcatedSeq<V>> values_;
    Ref<Registration> childRegistration_;
    Ref<Registration> parentRegistration_;
};

}  // namespace observable
}  // namespace TorqEngine
