#pragma once

#include "core/pair.h"
#include "observable/seq/casted_seq.h"
#include "observable/seq/concated_seq.h"
#include "observable/seq/count_by_seq.h"
#include "observable/seq/filtered_seq.h"
#include "observable/seq/fixed_length_seq.h"
#include "observable/seq/inversed_seq.h"
#include "observable/seq/mapped_seq.h"
#include "observable/seq/mapped_single_seq.h"
#include "observable/seq/max_value_single_seq.h"
#include "observable/seq/merged_seq.h"
#include "observable/seq/mutable_seq.h"
#include "observable/seq/mutable_single_seq.h"
#include "observable/seq/order_enforced_seq.h"
#include "observable/seq/padded_seq.h"
#include "observable/seq/paging.h"
#include "observable/seq/reduced_seq.h"
#include "observable/seq/shuffled_seq.h"
#include "observable/seq/sorted_seq.h"
#include "observable/seq/take_end_single_seq.h"
#include "observable/seq/true_single_seq.h"

namespace TorqEngine {
inline namespace observable {

// Makes live views of sequences. A view follows its source for as long as somebody holds the view, or the handle of a
// listener to it; it keeps its source alive, never the other way round.
namespace Observable {

template <class F, class... A>
using ResultOf = std::decay_t<std::invoke_result_t<F&, const A&...>>;

// Element by element

template <SeqPointer S, class F, class A = ElementOf<S>, class B = ResultOf<F, int, A>>
Ref<Seq<B>> mapWithIndex(const S& seq, F mapFn) {
    return make<MappedSeq<A, B>>(seq, std::move(mapFn));
}
template <SeqPointer S, class F, class A = ElementOf<S>, class B = ResultOf<F, A>>
Ref<Seq<B>> map(const S& seq, F mapFn) {
    return make<MappedSeq<A, B>>(seq, [mapFn = std::move(mapFn)](int, const A& value) -> B { return mapFn(value); });
}
template <SingleSeqPointer S, class F, class A = ElementOf<S>, class B = ResultOf<F, A>>
Ref<SingleSeq<B>> map(const S& single, F mapFn) {
    return make<MappedSingleSeq<A, B>>(single, std::move(mapFn));
}
template <SeqPointer S, class F>
Ref<Seq<ElementOf<S>>> filterBy(const S& seq, F filter) {
    return make<FilteredSeq<ElementOf<S>>>(seq, std::move(filter));
}
template <SeqPointer S, class F, class M>
auto mapWithFilter(const S& seq, F filter, M mapFn) {
    return map(filterBy(seq, std::move(filter)), std::move(mapFn));
}
// The same elements seen as a more general type.
template <class B, SeqPointer S>
Ref<Seq<B>> castTo(const S& seq) {
    return make<CastedSeq<ElementOf<S>, B>>(seq);
}

// In another order

// Keys must be unique, see `SortedSeq`. The third argument may also compare two keys, or be the key for elements whose
// first keys are equal.
template <SeqPointer S, class F, class V = ElementOf<S>>
Ref<Seq<V>> sortBy(const S& seq, F sortKey, bool ascending = true) {
    return make<SortedSeq<ResultOf<F, V>, V>>(seq, std::move(sortKey), ascending);
}
template <SeqPointer S, class F, class C, class V = ElementOf<S>, class K = ResultOf<F, V>>
    requires(std::invocable<C&, const K&, const K&>)
Ref<Seq<V>> sortBy(const S& seq, F sortKey, C comparer) {
    return make<SortedSeq<K, V>>(seq, std::move(sortKey), typename SortedSeq<K, V>::Comparer(std::move(comparer)));
}
template <SeqPointer S, class F1, class F2, class V = ElementOf<S>>
    requires(std::invocable<F2&, const V&>)
Ref<Seq<V>> sortBy(const S& seq, F1 primary, F2 secondary, bool ascending = true) {
    using Key = ComparablePair<ResultOf<F1, V>, ResultOf<F2, V>>;
    return sortBy(
        seq,
        [=](const V& value) {
            return Key{primary(value), secondary(value)};
        },
        ascending);
}
template <SeqPointer S, class F1, class F2, class F3, class V = ElementOf<S>>
    requires(std::invocable<F3&, const V&>)
Ref<Seq<V>> sortBy(const S& seq, F1 primary, F2 secondary, F3 tertiary, bool ascending = true) {
    using First = ComparablePair<ResultOf<F1, V>, ResultOf<F2, V>>;
    using Key = ComparablePair<First, ResultOf<F3, V>>;
    return sortBy(
        seq,
        [=](const V& value) {
            return Key{First{primary(value), secondary(value)}, tertiary(value)};
        },
        ascending);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> inverse(const S& seq) {
    return make<InversedSeq<ElementOf<S>>>(seq);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> shuffle(const S& seq) {
    return make<ShuffledSeq<ElementOf<S>>>(seq);
}
// For listeners that expect a sequence to change its length only at the end.
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> enforceOrder(const S& seq) {
    return make<OrderEnforcedSeq<ElementOf<S>>>(seq);
}

// A part of it

template <SeqPointer S>
Ref<SlicedSeq<ElementOf<S>>> slice(const S& seq, int startIndex, int endIndex) {
    return make<SlicedSeq<ElementOf<S>>>(seq, Pair<int, int>{startIndex, endIndex});
}
template <SeqPointer S>
Ref<Paging<ElementOf<S>>> paged(const S& seq, int size) {
    return make<Paging<ElementOf<S>>>(seq, size);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> takeLeft(const S& seq, int size) {
    return make<TakeLeft<ElementOf<S>>>(seq, size);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> takeRight(const S& seq, int size) {
    return make<TakeRight<ElementOf<S>>>(seq, size);
}
template <SeqPointer S>
Ref<SingleSeq<ElementOf<S>>> takeFirst(const S& seq) {
    return make<TakeFirstSingleSeq<ElementOf<S>>>(seq);
}
template <SeqPointer S>
Ref<SingleSeq<ElementOf<S>>> takeLast(const S& seq) {
    return make<TakeLastSingleSeq<ElementOf<S>>>(seq);
}

// Several together

template <SeqPointer S, class... More>
Ref<Seq<ElementOf<S>>> join(const S& first, const More&... more) {
    using V = ElementOf<S>;
    return make<ConcatedSeq<V>>(std::vector<Ref<Seq<V>>>{first, more...});
}
// The same for sequences of different types, seen as sequences of the more general I.
template <class I, SeqPointer... S>
Ref<Seq<I>> join(const S&... seqs) {
    return join(castTo<I>(seqs)...);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> prepend(const S& seq, std::type_identity_t<ElementOf<S>> value) {
    return join(make<MutableSingleSeq<ElementOf<S>>>(std::move(value)), seq);
}
template <SeqPointer S>
Ref<Seq<ElementOf<S>>> append(const S& seq, std::type_identity_t<ElementOf<S>> value) {
    return join(seq, make<MutableSingleSeq<ElementOf<S>>>(std::move(value)));
}
// The elements of all sequences in a sequence, in the order in which they became known.
template <SeqPointer S, class Inner = ElementOf<S>>
Ref<Seq<ElementOf<Inner>>> fuzzyFlatten(const S& seqs) {
    using Element = Ref<Seq<ElementOf<Inner>>>;
    if constexpr (std::same_as<Inner, Element>)
        return make<MergedSeq<ElementOf<Inner>>>(seqs);
    else
        return make<MergedSeq<ElementOf<Inner>>>(castTo<Element>(seqs));
}

// With a length that others can rely on

template <SeqPointer S, class F>
Ref<Seq<ElementOf<S>>> padLeft(const S& seq, F createPaddingFn, int padToCount) {
    return make<PaddedSeq<ElementOf<S>>>(seq, std::move(createPaddingFn), padToCount, true);
}
template <SeqPointer S, class F>
Ref<Seq<ElementOf<S>>> padRight(const S& seq, F createPaddingFn, int padToCount) {
    return make<PaddedSeq<ElementOf<S>>>(seq, std::move(createPaddingFn), padToCount, false);
}
// The same with paddings of another type than the elements, both seen as the more general I.
template <class I, SeqPointer S, class F>
Ref<Seq<I>> padLeft(const S& seq, F createPaddingFn, int padToCount) {
    return padLeft(castTo<I>(seq), std::move(createPaddingFn), padToCount);
}
template <class I, SeqPointer S, class F>
Ref<Seq<I>> padRight(const S& seq, F createPaddingFn, int padToCount) {
    return padRight(castTo<I>(seq), std::move(createPaddingFn), padToCount);
}
template <SeqPointer S, class F>
Ref<Seq<ElementOf<S>>> toFixedLength(const S& seq, int length, F defaultFn) {
    return make<FixedLengthSeq<ElementOf<S>>>(seq, length, std::move(defaultFn));
}

// As one value

template <SeqPointer S, class F>
Ref<SingleSeq<ElementOf<S>>> reduce(const S& seq, F fn) {
    return make<ReducedSeq<ElementOf<S>>>(seq, std::move(fn));
}
template <SeqPointer S, class F>
Ref<SingleSeq<int>> countBy(const S& seq, F filter) {
    return make<CountBySeq<ElementOf<S>>>(seq, std::move(filter));
}
template <SeqPointer S, class F>
Ref<SingleSeq<bool>> any(const S& seq, F selector) {
    return make<AnyTrueSingleSeq<ElementOf<S>>>(seq, std::move(selector));
}
template <SeqPointer S, class F>
Ref<SingleSeq<bool>> all(const S& seq, F selector) {
    return make<AllTrueSingleSeq<ElementOf<S>>>(seq, std::move(selector));
}
template <SeqPointer S, class F>
Ref<SingleSeq<ElementOf<S>>> max(const S& seq, F selectorFn) {
    return make<MaxValueSingleSeq<ElementOf<S>, ResultOf<F, ElementOf<S>>>>(seq, std::move(selectorFn));
}

// Loops

// Holds a sequence for as long as a loop runs, which `*seq` doesn't: the way through a view that is made for the loop.
template <SeqPointer S>
auto asEnumerable(S seq) {
    struct Enumerable {
        auto begin() const { return seq->begin(); }
        auto end() const { return seq->end(); }
        S seq;
    };
    return Enumerable{std::move(seq)};
}
// The index of the first element that meets a condition, or -1.
template <SeqPointer S, class F>
int firstIndexOf(const S& seq, F condition) {
    for (int i = 0; i < seq->count(); ++i)
        if (condition(seq->at(i))) return i;
    return -1;
}
// That element, or the empty value.
template <SeqPointer S, class F>
ElementOf<S> firstOrDefault(const S& seq, F condition) {
    const int idx = firstIndexOf(seq, std::move(condition));
    return idx < 0 ? ElementOf<S>{} : seq->at(idx);
}
// Nothing happens without a sequence. The action must not remove elements.
template <SeqPointer S, class F>
void forEachIdx(const S& seq, F action) {
    const int count = seq ? seq->count() : 0;
    for (int i = 0; i < count; ++i) action(i, seq->at(i));
}
template <SeqPointer S, class F>
void forEach(const S& seq, F action) {
    forEachIdx(seq, [&](int, const ElementOf<S>& value) { action(value); });
}
// From the last element to the first.
template <class V, class F>
void removeWhere(Ref<MutableSeq<V>> seq, F filter) {
    for (int i = seq ? seq->count() - 1 : -1; i >= 0; --i)
        if (filter(seq->at(i))) seq->removeAt(i);
}

}  // namespace Observable
}  // namespace observable
}  // namespace TorqEngine
