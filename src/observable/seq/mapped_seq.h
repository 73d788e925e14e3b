#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// What a function makes of each element of a sequence, at the same index. It is called once when an element comes and
// once when it is replaced, with the element's index at that moment; elements that only move keep what was made of
// them. One that it throws for is left out until it is replaced.
template <class A, class B>
class MappedSeq final : public StoredSeq<B>, private Follower<int, A> {
public:
    MappedSeq(const Ref<Seq<A>>& source, Function<int, A, B> mapFn) : mapFn_(std::move(mapFn)) {
        int idx = 0;
        for (const A& value : *source) this->add(mapFn_.callHeld(idx++, value));
        registration_ = this->follow(*source, this);
    }

private:
    // The place in the view of the source's element `idx`.
    int place(int idx) const {
        return idx - static_cast<int>(std::count_if(failed_.begin(), failed_.end(), [idx](int i) { return i < idx; }));
    }
    B made(int idx, const A& value) {
        try {
            return mapFn_.callHeld(idx, value);
        } catch (...) {
            failed_.push_back(idx);
            throw;
        }
    }

    void handleAdded(const int& idx, const A& newValue) override {
        for (int& i : failed_) i += i >= idx;
        this->insert(place(idx), made(idx, newValue));
    }
    void handleRemoved(const int& idx, const A&) override {
        const bool shown = std::erase(failed_, idx) == 0;
        for (int& i : failed_) i -= i > idx;
        if (shown) this->removeAt(place(idx));
    }
    void handleUpdated(const int& idx, const A& newValue, const A&) override {
        if (std::erase(failed_, idx) > 0) return this->insert(place(idx), made(idx, newValue));
        this->update(place(idx), mapFn_.callHeld(idx, newValue));
    }

    Function<int, A, B> mapFn_;
    std::vector<int> failed_;  // which of the source's elements are left out
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
