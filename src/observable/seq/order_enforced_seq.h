#pragma once

#include "observable/follower.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// The very same sequence for listeners that expect it to grow and shrink only at its end: what comes or goes further up
// is told as updates of all the elements that moved.
template <class V>
class OrderEnforcedSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    explicit OrderEnforcedSeq(Ref<Seq<V>> source) : source_(std::move(source)) {
        registration_ = this->follow(*source_, this);
    }

    int count() const override { return source_->count(); }
    V at(int idx) const override { return source_->at(idx); }
    Itor<V> itor() const override { return source_->itor(); }

private:
    void handleAdded(const int& idx, const V&) override {
        const int last = count() - 1;
        Failures failures;
        for (int i = idx; i < last; ++i) failures.attempt([&] { this->events.onUpdate(i, at(i), at(i + 1)); });
        failures.attempt([&] { this->events.onAdd(last, at(last)); });
        failures.rethrow();
    }
    void handleRemoved(const int& idx, const V& oldValue) override {
        const int count = this->count();
        if (idx == count) return this->events.onRemove(idx, oldValue);
        Failures failures;
        failures.attempt([&] { this->events.onRemove(count, at(count - 1)); });
        for (int i = count - 1; i > idx; --i) failures.attempt([&] { this->events.onUpdate(i, at(i), at(i - 1)); });
        failures.attempt([&] { this->events.onUpdate(idx, at(idx), oldValue); });
        failures.rethrow();
    }
    void handleUpdated(const int& idx, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(idx, newValue, oldValue);
    }

    Ref<Seq<V>> source_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
