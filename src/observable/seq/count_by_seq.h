#pragma once

#include "observable/monitors.h"
#include "observable/seq/filtered_seq.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// How many elements a sequence has, or how many of them pass a filter.
template <class V>
class CountBySeq final : public SingleSeqMutation<int> {
public:
    CountBySeq(const Ref<Seq<V>>& source, Function<V, bool> filter)
        : CountBySeq(make<FilteredSeq<V>>(source, std::move(filter))) {}
    explicit CountBySeq(Ref<Seq<V>> source) : source_(std::move(source)) {
        setContent(source_->count());
        registration_ = Observable::onAnyChange(*source_, [this] { setContent(source_->count()); });
    }

private:
    Ref<Seq<V>> source_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
