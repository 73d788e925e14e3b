#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// The same elements for listeners that expect a sequence to grow and shrink only at its end: what comes or goes further
// up is told as updates of all the elements that move.
template <class V>
class OrderEnforcedSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    explicit OrderEnforcedSeq(const Ref<Seq<V>>& source) {
        for (const V& value : *source) this->add(value);
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int& idx, const V& newValue) override {
        this->checked(idx, this->count() + 1);
        Failures failures;
        V moving = newValue;
        for (int i = idx; i < this->count(); ++i) {
            V next = this->at(i);
            failures.attempt([&] { this->update(i, moving); });
            moving = std::move(next);
        }
        failures.attempt([&] { this->add(moving); });
        failures.rethrow();
    }
    void handleRemoved(const int& idx, const V&) override {
        this->checked(idx, this->count());
        Failures failures;
        V moving = this->at(this->count() - 1);
        failures.attempt([&] { this->removeAt(this->count() - 1); });
        for (int i = this->count() - 1; i >= idx; --i) {
            V next = this->at(i);
            failures.attempt([&] { this->update(i, moving); });
            moving = std::move(next);
        }
        failures.rethrow();
    }
    void handleUpdated(const int& idx, const V& newValue, const V&) override { this->update(idx, newValue); }

    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
