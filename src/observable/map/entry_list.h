#pragma once

#include <concepts>
#include <memory>

#include "core/ordered_map.h"
#include "core/pair.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A part of a collection, for the outside: whoever holds the part, or listens to it, keeps the whole going. The whole
// owns the part.
template <class T>
Ref<T> partOf(std::shared_ptr<const Object> whole, T* part) {
    if (const auto there = part->weak_from_this().lock()) return std::static_pointer_cast<T>(there);
    return std::shared_ptr<T>(part, [whole = std::move(whole)](T*) mutable { whole = nullptr; });
}

enum class EntryPart { keys, values, pairs };

// A live list of the keys, the values or both of a map that holds entries. The map owns it and keeps it in step.
template <class K, class V>
class EntryList {
public:
    virtual ~EntryList() = default;
    virtual void handleAdded(const K& key, const V& value) = 0;
    virtual void handleRemoved(const K& key, const V& old) = 0;
    virtual void handleUpdated(const K& key, const V& value, const V& old) = 0;
    virtual void drop(int index) = 0;

    virtual Ref<Object> seq(std::shared_ptr<const Object> map) = 0;
};

// How a map makes one of its lists without knowing what is in it: few lists are ever asked for.
template <class K, class V>
using MakeEntryList = std::unique_ptr<EntryList<K, V>> (*)(const OrderedMap<K, V>& entries);

template <EntryPart part, class K, class V>
auto entryPart(const K& key, const V& value) {
    if constexpr (part == EntryPart::keys)
        return key;
    else if constexpr (part == EntryPart::values)
        return value;
    else
        return Pair<K, V>{key, value};
}
template <EntryPart part, class K, class V>
using EntryPartOf = decltype(entryPart<part>(std::declval<const K&>(), std::declval<const V&>()));

template <EntryPart part, class K, class V>
class EntryListOf final : public StoredSeq<EntryPartOf<part, K, V>>, public EntryList<K, V> {
    using T = EntryPartOf<part, K, V>;

public:
    static std::unique_ptr<EntryList<K, V>> make(const OrderedMap<K, V>& entries) {
        auto list = std::make_unique<EntryListOf>();
        for (const auto& [key, value] : entries) list->handleAdded(key, value);
        return list;
    }

    void handleAdded(const K& key, const V& value) override { this->add(entryPart<part>(key, value)); }
    void handleRemoved(const K& key, const V& old) override { this->removeAt(find(entryPart<part>(key, old))); }
    void handleUpdated(const K& key, const V& value, const V& old) override {
        if (part != EntryPart::keys) this->update(find(entryPart<part>(key, old)), entryPart<part>(key, value));
    }
    void drop(int index) override { this->removeAt(index); }

    Ref<Object> seq(std::shared_ptr<const Object> map) override { return partOf<StoredSeq<T>>(std::move(map), this); }

private:
    // Of several equal elements the first one, whichever key it came with. NaN equals nothing, itself included.
    int find(const T& element) const {
        const int idx = this->indexOf(element);
        if (idx >= 0) return idx;
        for (int i = 0; i < this->count(); ++i)
            if (const T other = this->at(i); !equals(other, other)) return i;
        return -1;
    }
};

}  // namespace observable
}  // namespace TorqEngine
