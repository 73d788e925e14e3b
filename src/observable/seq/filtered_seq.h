#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {

namespace detail {
// How many of the first `count` flags are set.
int countPassed(const unsigned char* passed, int count);
}  // namespace detail

inline namespace observable {

// The elements of a sequence that pass a filter, in the same order. An element is judged when it comes and when it is
// replaced, never in between.
template <class V>
class FilteredSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    FilteredSeq(const Ref<Seq<V>>& source, Function<V, bool> filter) : filter_(std::move(filter)) {
        for (const V& value : *source) {
            passed_.push_back(filter_.callHeld(value));
            if (passed_.back()) this->add(value);
        }
        registration_ = this->follow(*source, this);
    }

    // The place in the view of the source's element `originIdx`, if it passes.
    int getRealIndex(int originIdx) const { return detail::countPassed(passed_.data(), originIdx); }

private:
    void handleAdded(const int& idx, const V& newValue) override {
        this->checked(idx, passed_.size() + 1);
        passed_.insert(passed_.begin() + idx, false);  // and stays out if the filter throws
        if (!filter_.callHeld(newValue)) return;
        passed_[idx] = true;
        this->insert(getRealIndex(idx), newValue);
    }
    void handleRemoved(const int& idx, const V&) override {
        const bool passed = passed_[this->checked(idx, passed_.size())];
        passed_.erase(passed_.begin() + idx);
        if (passed) this->removeAt(getRealIndex(idx));
    }
    void handleUpdated(const int& idx, const V& newValue, const V&) override {
        const bool passed = passed_[this->checked(idx, passed_.size())];
        const bool passes = filter_.callHeld(newValue);
        passed_[idx] = passes;
        if (passed && passes)
            this->update(getRealIndex(idx), newValue);
        else if (passed)
            this->removeAt(getRealIndex(idx));
        else if (passes)
            this->insert(getRealIndex(idx), newValue);
    }

    Function<V, bool> filter_;
    std::vector<unsigned char> passed_;  // for each element of the source
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
