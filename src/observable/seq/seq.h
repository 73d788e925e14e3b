#pragma once

#include <optional>

#include "observable/change_events.h"
#include "observable/seq/enumerators.h"

namespace TorqEngine {
inline namespace observable {

// A live list as its readers see it: whoever follows its events knows its content without looking again. Everything is
// given out as a copy.
template <class T>
class Seq : public ChangeEvents<int, T> {
public:
    virtual int count() const = 0;
    virtual T at(int idx) const = 0;
    virtual Itor<T> itor() const = 0;

    SeqIterator<T> begin() const { return SeqIterator<T>(itor()); }
    SeqIterator<T> end() const { return {}; }
};

// A live value that may be absent: a sequence of none or one element, at index 0.
template <class T>
class SingleSeq : public Seq<T> {
public:
    virtual T content() const = 0;  // throws while there is none
    virtual std::optional<T> tryGetContent() const = 0;
    bool hasContent() const { return this->count() > 0; }
};

// The element type of the sequence that a pointer such as `Ref<MutableSeq<int>>` leads to.
template <class Pointer>
using ElementOf = typename std::remove_cvref_t<Pointer>::element_type::Element;

template <class Pointer>
concept SeqPointer = std::convertible_to<Pointer, std::shared_ptr<Seq<ElementOf<Pointer>>>>;
template <class Pointer>
concept SingleSeqPointer =
    SeqPointer<Pointer> && std::convertible_to<Pointer, std::shared_ptr<SingleSeq<ElementOf<Pointer>>>>;

}  // namespace observable
}  // namespace TorqEngine
