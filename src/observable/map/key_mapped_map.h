/*
 * Presents a source map to readers under another key type, through two functions that must be
 * inverses of each other. Lookups use the inverse function, while walks, key lists and events use
 * the forward one, so a mismatch makes them disagree. Values, order and count come straight from
 * the source.
 */
#pragma once

#include <optional>

#include "core/callback.h"
#include "observable/follower.h"
#include "observable/map/map.h"
#include "observable/seq/mapped_seq.h"

namespace TorqEngine {
inline namespace observable {

// Another map under translated keys. It stores nothing: a lookup translates the key back, if that leads anywhere, and
// asks the source.
template <class K, class K2, class V>
class KeyMappedMap final : public MapMutation<K2, V>, private Follower<K, V> {
public:
    KeyMappedMap(Ref<Map<K, V>> source, Function<K, K2> keyMap, Function<K2, std::optional<K>> inverseKeyMap)
        : source_(std::move(source)), keyMap_(std::move(keyMap)), inverseKeyMap_(std::move(inverseKeyMap)) {
        registration_ = this->follow(*source_, this);
    }

    const V* tryGetValue(const K2& key) const override {
        // If the key map adds 100, key 105 looks up 5 in the source; an empty optional gives null
        // without asking it.
        const std::optional<K> sourceKey = inverseKeyMap_(key);
        return sourceKey ? source_->tryGetValue(*sourceKey) : nullptr;
    }
    // Two source keys that translate to the same key still count as two.
    int count() const override { return source_->count(); }
    MapWalk<K2, V> begin() const override { return MapWalk<K2, V>(std::make_unique<Steps>(*this)); }

protected:
    // The source's own values; keys and pairs are new views on every call.
    Ref<Object> entryList(EntryPart part, MakeEntryList<K2, V>) override {
        if (part == EntryPart::values) return source_->values();
        // The lambdas copy the key function instead of capturing this map, so calling them does
        // not depend on its lifetime.
        if (part == EntryPart::keys)
            return make<MappedSeq<K, K2>>(source_->keys(),
                                          [keyMap = keyMap_](int, const K& key) { return keyMap(key); });
        return make<MappedSeq<Pair<K, V>, Pair<K2, V>>>(source_->pairs(),
                                                        [keyMap = keyMap_](int, const Pair<K, V>& pair) {
                                                            return Pair<K2, V>{keyMap(pair.a), pair.b};
                                                        });
    }

private:
    class Steps final : public MapWalk<K2, V>::Steps {
    public:
        explicit Steps(const KeyMappedMap& map) : keyMap_(map.keyMap_), walk_(map.source_->begin()) { readKey(); }
        bool atEnd() const override { return walk_.atEnd(); }
        typename MapWalk<K2, V>::Entry entry() const override { return {key_, (*walk_).value}; }
        void next() override {
            ++walk_;
            readKey();
        }

    private:
        void readKey() {
            // At the end there is no entry to read, which also covers an empty source.
            if (!atEnd()) key_ = keyMap_((*walk_).key);
        }

        Function<K, K2> keyMap_;
        MapWalk<K, V> walk_;
        // An entry refers to this key, so the next step overwrites it; K2 must be
        // default-constructible.
        K2 key_{};
    };

    void handleAdded(const K& key, const V& newValue) override { this->events.onAdd(keyMap_(key), newValue); }
    void handleRemoved(const K& key, const V& oldValue) override { this->events.onRemove(keyMap_(key), oldValue); }
    void handleUpdated(const K& key, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(keyMap_(key), newValue, oldValue);
    }

    Ref<Map<K, V>> source_;
    Function<K, K2> keyMap_;
    Function<K2, std::optional<K>> inverseKeyMap_;
    // Declared last and so destroyed first, before the functions that the handlers use.
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
