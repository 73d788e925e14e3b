#pragma once

#include "observable/monitors.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// All elements of a sequence folded into one value, from the first to the last. Folded anew at every change.
template <class V>
class ReducedSeq final : public SingleSeqMutation<V> {
public:
    ReducedSeq(Ref<Seq<V>> source, Function<V, V, V> reduceFn)
        : source_(std::move(source)), reduceFn_(std::move(reduceFn)) {
        recalculate();
        registration_ = Observable::onAnyChange(*source_, [this] { recalculate(); });
    }

    // For a function that also looks at something else, when that has changed.
    void recalculate() {
        const int count = source_->count();
        if (count == 0) return this->unSet();
        V result = source_->at(0);
        for (int i = 1; i < count; ++i) result = reduceFn_(result, source_->at(i));
        this->setContent(std::move(result));
    }

private:
    Ref<Seq<V>> source_;
    Function<V, V, V> reduceFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
