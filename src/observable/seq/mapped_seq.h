#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// What a function makes of each element of a sequence, at the same index. It is called once when an element comes and
// once when it is replaced, with the element's index at that moment; elements that only move keep what was made of
// them.
template <class A, class B>
class MappedSeq final : public StoredSeq<B>, private Follower<int, A> {
public:
    MappedSeq(const Ref<Seq<A>>& source, Function<int, A, B> mapFn) : mapFn_(std::move(mapFn)) {
        int idx = 0;
        for (const A& value : *source) this->add(mapFn_.callHeld(idx++, value));
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int& idx, const A& newValue) override { this->insert(idx, mapFn_.callHeld(idx, newValue)); }
    void handleRemoved(const int& idx, const A&) override { this->removeAt(idx); }
    void handleUpdated(const int& idx, const A& newValue, const A&) override {
        this->update(idx, mapFn_.callHeld(idx, newValue));
    }

    Function<int, A, B> mapFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
