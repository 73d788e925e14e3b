#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A sequence filled up to a length: while the source is shorter, paddings stand after its elements or before them.
template <class V>
class PaddedSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    PaddedSeq(const Ref<Seq<V>>& source, Function<V> createPaddingFn, int padToCount, bool padLeft)
        : createPaddingFn_(std::move(createPaddingFn)), padToCount_(padToCount), padLeft_(padLeft) {
        for (const V& value : *source) this->add(value);
        for (; this->count() < padToCount_; ++paddings_)
            this->insert(padLeft_ ? paddings_ : this->count(), createPaddingFn_());
        registration_ = this->follow(*source, this);
    }

private:
    // Where an element of the source stands.
    int place(int idx) const {
        this->checked(idx, this->count() - paddings_);
        return padLeft_ ? paddings_ + idx : idx;
    }
    // New paddings come next to the source.
    void fillUp() {
        Failures failures;
        while (this->count() < padToCount_) {
            const V padding = createPaddingFn_();
            const int at = padLeft_ ? paddings_ : this->count() - paddings_;
            ++paddings_;
            failures.attempt([&] { this->insert(at, padding); });
        }
        failures.rethrow();
    }

    // A new element takes the place of the padding next to the source. The elements between the two move by one.
    void handleAdded(const int& idx, const V& newValue) override {
        this->checked(idx, this->count() - paddings_ + 1);
        if (paddings_ == 0) return this->insert(idx, newValue);
        Failures failures;
        if (padLeft_) {
            const int last = --paddings_ + idx;
            for (int i = paddings_; i < last; ++i) failures.attempt([&] { this->update(i, this->at(i + 1)); });
            failures.attempt([&] { this->update(last, newValue); });
        } else {
            V moving = newValue;
            for (int i = idx, last = this->count() - paddings_--; i <= last; ++i) {
                V next = this->at(i);
                failures.attempt([&] { this->update(i, moving); });
                moving = std::move(next);
            }
        }
        failures.rethrow();
    }
    void handleRemoved(const int& idx, const V&) override {
        Failures failures;
        failures.attempt([&] { this->removeAt(place(idx)); });
        failures.attempt([&] { fillUp(); });
        failures.rethrow();
    }
    void handleUpdated(const int& idx, const V& newValue, const V&) override { this->update(place(idx), newValue); }

    Function<V> createPaddingFn_;
    int padToCount_;
    bool padLeft_;
    int paddings_ = 0;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
