#pragma once

#include "observable/seq/seq.h"

namespace TorqEngine {
inline namespace observable {

// Walks a sequence by index, at each step as it is at that moment.
template <class V>
class IndexEnumerator final : public IEnumeratorCV<V> {
public:
    explicit IndexEnumerator(const Seq<V>* seq) : seq_(seq), pin_(seq->weak_from_this().lock()) {}

    bool moveNext() override { return idx_ < seq_->count() && ++idx_ < seq_->count(); }
    V current() const override { return seq_->at(idx_); }

private:
    const Seq<V>* seq_;
    std::shared_ptr<const Object> pin_;
    int idx_ = -1;
};

// The base of views that read their elements from elsewhere. A derived class tells each change of its content through
// `events`, with its own indexes and after the change. `Face` is what others see of it.
template <class V, class Face = Seq<V>>
class SeqMutation : public Announcing<Face> {
public:
    Itor<V> itor() const override { return std::make_unique<IndexEnumerator<V>>(this); }
};

}  // namespace observable
}  // namespace TorqEngine
