#pragma once

#include "core/ordered_map.h"
#include "observable/seq/told_seq.h"

namespace TorqEngine {
inline namespace observable {

// The elements of several sequences in the order in which they became known. Where an element stands in its own
// sequence doesn't matter: removals and updates find it by its value.
template <class V>
class MergedSeq final : public StoredSeq<V>, private Follower<int, Ref<Seq<V>>> {
public:
    explicit MergedSeq(const Ref<Seq<Ref<Seq<V>>>>& source) {
        for (const auto& inner : *source) handleAdded(0, inner);
        registration_ = this->follow(*source, this);
    }

private:
    // A sequence may change, or run empty, and leave the source before it tells of that.
    struct Inner {
        Ref<Seq<V>> told;
        Ref<Registration> registration;
    };

    void handleAdded(const int&, const Ref<Seq<V>>& inner) override {
        if (inners_.contains(inner)) throw ArgumentError("The sequence is already being merged.");
        const Ref<Seq<V>> told = make<ToldSeq<V>>(inner);
        const auto add = [this](int, const V& value) { this->add(value); };
        const auto remove = [this](int, const V& value) { this->remove(value); };
        const auto update = [this](int, const V& value, const V& old) { this->update(this->indexOf(old), value); };
        inners_.add(inner, {told, BulkChangeExtension::register_(*told, add, remove, update)});
        this->events.together([&] { this->addRange(*told); });
    }
    void handleRemoved(const int&, const Ref<Seq<V>>& inner) override {
        const auto told = inners_.at(inner).told;
        inners_.remove(inner);
        this->events.together([&] {
            for (const V& value : *told) this->remove(value);
        });
    }
    void handleUpdated(const int& idx, const Ref<Seq<V>>& newInner, const Ref<Seq<V>>& oldInner) override {
        Failures failures;
        failures.attempt([&] { handleRemoved(idx, oldInner); });
        failures.attempt([&] { handleAdded(idx, newInner); });
        failures.rethrow();
    }

    OrderedMap<Ref<Seq<V>>, Inner> inners_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
