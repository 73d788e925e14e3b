#pragma once

#include "core/ordered_map.h"
#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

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
    // A sequence that goes empty may leave the source before it tells of its last element. So it is followed until it
    // has left and none of its elements is here any more.
    struct Inner {
        Ref<Registration> registration;
        int elements = 0;
        bool left = false;
    };

    void handleAdded(const int&, const Ref<Seq<V>>& inner) override {
        Inner* known = inners_.find(inner);
        if (known && !known->left) throw ArgumentError("The sequence is already being merged.");
        if (!known) {
            known = &inners_[inner];
            known->registration = listen(inner);
        }
        known->left = false;
        const std::vector<V> values(inner->begin(), inner->end());
        known->elements += static_cast<int>(values.size());
        Failures failures;
        for (const V& value : values) failures.attempt([&] { this->add(value); });
        failures.rethrow();
    }
    void handleRemoved(const int&, const Ref<Seq<V>>& inner) override {
        const std::vector<V> values(inner->begin(), inner->end());
        inners_.at(inner).left = true;
        tookOut(inner, static_cast<int>(values.size()));
        Failures failures;
        for (const V& value : values) failures.attempt([&] { this->remove(value); });
        failures.rethrow();
    }
    void handleUpdated(const int& idx, const Ref<Seq<V>>& newInner, const Ref<Seq<V>>& oldInner) override {
        Failures failures;
        failures.attempt([&] { handleRemoved(idx, oldInner); });
        failures.attempt([&] { handleAdded(idx, newInner); });
        failures.rethrow();
    }

    Ref<Registration> listen(const Ref<Seq<V>>& inner) {
        return BulkChangeExtension::register_(
            *inner,
            [this, key = inner.get()](int, const V& value) {
                ++inners_.at(refTo(key)).elements;
                this->add(value);
            },
            [this, key = inner.get()](int, const V& value) {
                tookOut(refTo(key), 1);
                this->remove(value);
            },
            [this](int, const V& newValue, const V& oldValue) { this->update(this->indexOf(oldValue), newValue); });
    }
    void tookOut(const Ref<Seq<V>>& inner, int elements) {
        Inner& known = inners_.at(inner);
        known.elements -= elements;
        if (known.left && known.elements <= 0) inners_.remove(inner);
    }

    OrderedMap<Ref<Seq<V>>, Inner> inners_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
