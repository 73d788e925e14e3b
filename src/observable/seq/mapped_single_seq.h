/*
 * Keeps the mapped form of a single value by mapping it once at the start and again whenever the
 * source tells of an addition or update; a removal empties it.
 */
#pragma once

#include "observable/follower.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// What a function makes of a single value; none while there is none.
template <class A, class B>
class MappedSingleSeq final : public SingleSeqMutation<B>, private Follower<int, A> {
public:
    MappedSingleSeq(const Ref<SingleSeq<A>>& source, Function<A, B> mapFn) : mapFn_(std::move(mapFn)) {
        if (const auto content = source->tryGetContent()) this->setContent(mapFn_(*content));
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int&, const A& newValue) override { this->setContent(mapFn_(newValue)); }
    void handleRemoved(const int&, const A&) override { this->unSet(); }
    // The function runs before `setContent`, so if it throws, the earlier result stays.
    void handleUpdated(const int&, const A& newValue, const A&) override { this->setContent(mapFn_(newValue)); }

    Function<A, B> mapFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
