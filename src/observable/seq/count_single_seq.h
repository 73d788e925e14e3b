#pragma once

#include "observable/monitors.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// How many elements a sequence has. Counting those that pass a filter is counting the filtered sequence.
template <class V>
class CountSingleSeq final : public SingleSeqMutation<int> {
public:
    explicit CountSingleSeq(Ref<Seq<V>> source) : source_(std::move(source)) {
        setContent(source_->count());
        registration_ = Observable::onAnyChange(*source_, [this] { setContent(source_->count()); });
    }

private:
    Ref<Seq<V>> source_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
