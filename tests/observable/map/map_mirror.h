/*
 * Keeps a copy of a map or group by reading it once and then applying the events it hears, so that
 * a test can compare the copy with a fresh `read` of the source. The map's mirror also checks
 * events against what it already holds, so a wrong old value or a repeated key fails at once. The
 * group's mirror holds one more registration per key, which follows the elements of that key's
 * sequence. Callbacks capture `this` or a reference into `content`, so a mirror must stay where it
 * was built.
 */
#pragma once

#include <map>

#include "observable/map/group.h"
#include "observable/map/mutable_map.h"
#include "tests/observable/view_check.h"

namespace TorqEngine {

// A listener's copy of a map.
template <class K, class V>
class Mirror<Map<K, V>> {
public:
    using Content = std::map<K, V>;

    explicit Mirror(const Map<K, V>& map)
        : content(read(map)),
          registration(BulkChangeExtension::register_(
              map,
              [this](const K& key, const V& value) {
                  EXPECT_TRUE(content.emplace(key, value).second) << "added " << toText(key);
              },
              [this](const K& key, const V& old) {
                  expectHeld(key, old, "removed ");
                  content.erase(key);
              },
              [this](const K& key, const V& value, const V& old) {
                  expectHeld(key, old, "updated ");
                  content[key] = value;
              })) {}

    // Checks iteration, `at` and `count` against one another on the way; a key met twice would
    // leave `content` smaller than the count.
    static Content read(const Map<K, V>& map) {
        Content content;
        for (const auto& [key, value] : map) {
            content.emplace(key, value);
            EXPECT_EQ(map.at(key), value);
        }
        EXPECT_EQ(static_cast<int>(content.size()), map.count());
        return content;
    }

    // Declared before `registration`, so it is filled before the first event and outlives the
    // registration.
    Content content;
    Ref<Registration> registration;

private:
    void expectHeld(const K& key, const V& old, const char* what) {
        const auto held = content.find(key);
        // Leaves this helper alone, not the calling handler, which goes on to erase or store.
        ASSERT_TRUE(held != content.end()) << what << toText(key) << ", which was not there";
        EXPECT_EQ(held->second, old) << what << toText(key);
    }
};

// A listener's copy of a group and of the sequences in it.
template <class K, class V>
class Mirror<Group<K, V>> {
public:
    using Content = std::map<K, std::vector<V>>;

    explicit Mirror(const Group<K, V>& group) {
        for (const auto& [key, sequence] : group) take(key, sequence);
        registration = BulkChangeExtension::register_(
            group, [this](const K& key, const Ref<Seq<V>>& sequence) { take(key, sequence); },
            [this](const K& key, const Ref<Seq<V>>&) {
                content.erase(key);
                followed_.erase(key);
            },
            [](const K& key, const auto&, const auto&) { ADD_FAILURE() << "another sequence for " << toText(key); });
    }

    static Content read(const Group<K, V>& group) {
        Content content;
        for (const auto& [key, sequence] : group) {
            content[key] = Mirror<Seq<V>>::read(*sequence);
            EXPECT_EQ(group.at(key), sequence);
        }
        return content;
    }

    Content content;
    Ref<Registration> registration;

private:
    void take(const K& key, const Ref<Seq<V>>& sequence) {
        // Nodes of a std::map do not move, so the handlers may hold this reference while other
        // keys come and go.
        auto& elements = content[key] = Mirror<Seq<V>>::read(*sequence);
        followed_[key] = BulkChangeExtension::register_(
            *sequence, [&elements](int idx, const V& value) { elements.insert(elements.begin() + idx, value); },
            [&elements](int idx, const V&) { elements.erase(elements.begin() + idx); },
            [&elements](int idx, const V& value, const V&) { elements[idx] = value; });
    }

    std::map<K, Ref<Registration>> followed_;
};

}  // namespace TorqEngine
