#pragma once

#include "observable/monitors.h"
#include "observable/seq/filtered_seq.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// Whether a sequence has elements that a filter looks for, or has none.
template <class V>
class TrueSingleSeq : public SingleSeqMutation<bool> {
protected:
    TrueSingleSeq(const Ref<Seq<V>>& source, Function<V, bool> filter, bool whenFound)
        : found_(make<FilteredSeq<V>>(source, std::move(filter))), whenFound_(whenFound) {
        look();
        registration_ = Observable::onAnyChange(*found_, [this] { look(); });
    }

private:
    void look() { setContent((found_->count() > 0) == whenFound_); }

    Ref<Seq<V>> found_;
    bool whenFound_;
    Ref<Registration> registration_;
};

// Whether any element passes a test.
template <class V>
class AnyTrueSingleSeq final : public TrueSingleSeq<V> {
public:
    AnyTrueSingleSeq(const Ref<Seq<V>>& source, Function<V, bool> selector)
        : TrueSingleSeq<V>(source, std::move(selector), true) {}
};

// Whether all elements pass a test. Without elements they do.
template <class V>
class AllTrueSingleSeq final : public TrueSingleSeq<V> {
public:
    AllTrueSingleSeq(const Ref<Seq<V>>& source, Function<V, bool> selector)
        : TrueSingleSeq<V>(
              source, [selector = std::move(selector)](const V& value) { return !selector(value); }, false) {}
};

}  // namespace observable
}  // namespace TorqEngine
