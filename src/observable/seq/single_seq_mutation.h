#pragma once

#include "core/compare.h"
#include "observable/seq/seq.h"

namespace TorqEngine {
inline namespace observable {

// The base of every single value: it holds the value and tells when it really changes. `MutableSingleSeq` lets
// everybody set it; computed values keep that to themselves.
template <class V>
class SingleSeqMutation : public Announcing<SingleSeq<V>> {
public:
    V content() const final {
        if (content_) return *content_;
        throw Error("value not set");
    }
    std::optional<V> tryGetContent() const final { return content_; }
    int count() const final { return content_ ? 1 : 0; }
    V at(int) const final { return content(); }
    // Walks the value that is held now.
    Itor<V> itor() const final {
        return content_ ? std::make_unique<SingleEnumeratorCV<V>>(*content_)
                        : std::make_unique<SingleEnumeratorCV<V>>();
    }

protected:
    void setContent(V value);
    void unSet();

private:
    std::optional<V> content_;
};

template <class V>
void SingleSeqMutation<V>::setContent(V value) {
    if (!content_) {
        content_ = value;
        this->events.onAdd(0, value);
    } else if (!same(value, *content_)) {
        const V old = std::exchange(*content_, value);
        this->events.onUpdate(0, value, old);
    }
}

template <class V>
void SingleSeqMutation<V>::unSet() {
    if (!content_) return;
    const V old = *std::exchange(content_, std::nullopt);
    this->events.onRemove(0, old);
}

}  // namespace observable

// Counts and flags: compiled once.
extern template class SmartEvent<int, int>;
extern template class SmartEvent<int, int, int>;
extern template class SingleSeqMutation<int>;
extern template class SmartEvent<int, bool>;
extern template class SmartEvent<int, bool, bool>;
extern template class SingleSeqMutation<bool>;

}  // namespace TorqEngine
