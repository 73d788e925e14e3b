#pragma once

#include <concepts>
#include <initializer_list>
#include <vector>

#include "core/compare.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// A walk over a list that counts its `edits`: how often an element has come or gone.
template <class V>
class EnumeratorCV final : public IEnumeratorCV<V> {
public:
    EnumeratorCV(const Seq<V>* seq, const std::size_t& edits)
        : seq_(seq), pin_(seq->weak_from_this().lock()), edits_(edits), editsAtStart_(edits) {}

    bool moveNext() override {
        if (edits_ != editsAtStart_)
            throw InvalidOperationError("Collection was modified; enumeration operation may not execute.");
        return idx_ < seq_->count() && ++idx_ < seq_->count();
    }
    V current() const override { return seq_->at(idx_); }

private:
    const Seq<V>* seq_;
    std::shared_ptr<const Object> pin_;
    const std::size_t& edits_;
    std::size_t editsAtStart_;
    int idx_ = -1;
};

// A sequence that keeps its elements in a list of its own. Every operation first changes the list and then tells that
// one change. `MutableSeq` offers the operations to everybody; a view keeps them to itself.
template <class V, class Face = Seq<V>>
class StoredSeq : public SeqMutation<V, Face> {
public:
    int count() const final { return static_cast<int>(list_.size()); }
    V at(int idx) const override { return list_[checked(idx)]; }
    // A walk fails on its next step after an element has come or gone.
    Itor<V> itor() const override { return std::make_unique<EnumeratorCV<V>>(this, edits_); }

protected:
    // Refuses an index that is not one of `count`.
    static std::size_t checked(int idx, std::size_t count) {
        if (idx < 0 || static_cast<std::size_t>(idx) >= count) throw IndexError();
        return static_cast<std::size_t>(idx);
    }
    // The first element that equals `value`, or -1.
    int indexOf(const V& value) const;

    void add(V value);
    void insert(int idx, V value);
    void update(int idx, V value);
    void remove(const V& value);  // the first that equals it; throws when there is none
    void removeAt(int idx);
    // Removes from the end. A listener that throws doesn't stop it, and what one adds at the end meanwhile stays.
    void clear() { clearUntilRemaining(0); }
    void clearUntilRemaining(int remaining) { removeBetween(remaining, count()); }

    template <class Values = std::initializer_list<V>>
    void addRange(const Values& values) {
        const auto pin = this->weak_from_this().lock();
        for (const auto& value : values) add(value);
    }
    // Takes over `values`: places that exist on both sides are updated, the rest is added or removed at the end.
    template <class Values = std::initializer_list<V>>
    void replaceWith(const Values& values) {
        const auto pin = this->weak_from_this().lock();
        const int before = count();
        int idx = 0;
        for (const auto& value : values) {
            if (idx < std::min(before, count()))
                update(idx, value);
            else
                add(value);
            ++idx;
        }
        removeBetween(idx, before);
    }

private:
    using Stored = std::conditional_t<std::same_as<V, bool>, unsigned char, V>;

    void removeBetween(int start, int end);
    std::size_t checked(int idx) const { return checked(idx, list_.size()); }

    std::vector<Stored> list_;
    std::size_t edits_ = 0;
};

template <class V, class Face>
int StoredSeq<V, Face>::indexOf(const V& value) const {
    for (std::size_t i = 0; i < list_.size(); ++i)
        if (equals<V>(list_[i], value)) return static_cast<int>(i);
    return -1;
}

template <class V, class Face>
void StoredSeq<V, Face>::add(V value) {
    list_.push_back(value);
    ++edits_;
    this->events.onAdd(count() - 1, value);
}

template <class V, class Face>
void StoredSeq<V, Face>::insert(int idx, V value) {
    if (idx < 0 || idx > count()) throw IndexError();
    list_.insert(list_.begin() + idx, value);
    ++edits_;
    this->events.onAdd(idx, value);
}

template <class V, class Face>
void StoredSeq<V, Face>::update(int idx, V value) {
    const V old = std::exchange(list_[checked(idx)], value);
    this->events.onUpdate(idx, value, old);
}

template <class V, class Face>
void StoredSeq<V, Face>::remove(const V& value) {
    const V removed = value;
    const int idx = indexOf(removed);
    list_.erase(list_.begin() + static_cast<std::ptrdiff_t>(checked(idx)));
    ++edits_;
    this->events.onRemove(idx, removed);
}

template <class V, class Face>
void StoredSeq<V, Face>::removeAt(int idx) {
    const V old = std::move(list_[checked(idx)]);
    list_.erase(list_.begin() + idx);
    ++edits_;
    this->events.onRemove(idx, old);
}

template <class V, class Face>
void StoredSeq<V, Face>::removeBetween(int start, int end) {
    const auto pin = this->weak_from_this().lock();
    Failures failures;
    for (int i = end - 1; i >= start; --i)
        if (i < count()) failures.attempt([&] { removeAt(i); });
    failures.rethrow();
}

}  // namespace observable

// Numbers and texts: compiled once.
extern template class SmartEvent<int, int>;
extern template class SmartEvent<int, int, int>;
extern template class StoredSeq<int>;
extern template class SmartEvent<int, std::string>;
extern template class SmartEvent<int, std::string, std::string>;
extern template class StoredSeq<std::string>;

}  // namespace TorqEngine
