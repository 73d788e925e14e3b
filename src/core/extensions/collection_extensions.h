#pragma once

#include <algorithm>
#include <list>
#include <span>
#include <vector>

#include "core/errors.h"
#include "core/log_util.h"
#include "core/ordered_map.h"

namespace TorqEngine {

// Finds a node in a linked list; the list's end is none.
class LinkedListExtension {
public:
    template <class T, class Predicate>
    static auto firstWhere(std::list<T>& self, Predicate predicate) {
        return std::find_if(self.begin(), self.end(), predicate);
    }
    template <class T, class Predicate>
    static auto nextWhere(std::list<T>& self, typename std::list<T>::iterator start, Predicate predicate) {
        return std::find_if(start, self.end(), predicate);
    }
    template <class T, class Predicate>
    static auto lastWhere(std::list<T>& self, Predicate predicate) {
        return self.empty() ? self.end() : previousWhere(self, std::prev(self.end()), predicate);
    }
    template <class T, class Predicate>
    static auto previousWhere(std::list<T>& self, typename std::list<T>::iterator start, Predicate predicate) {
        if (start == self.end()) return start;
        while (!predicate(*start)) {
            if (start == self.begin()) return self.end();
            --start;
        }
        return start;
    }
};

class ArrayExtension {
public:
    // Copies a sequence over the first slots. One that is too long fails after what fits has been copied.
    template <class T, class Range>
    static void addRange(std::span<T> arr, const Range& source) {
        std::size_t i = 0;
        for (const auto& element : source) {
            if (i == arr.size()) throw IndexError();
            arr[i++] = element;
        }
    }
};

class DictionaryExtension {
public:
    template <class K, class V>
    static V getOrElse(const OrderedMap<K, V>& dict, const std::type_identity_t<K>& key,
                       const std::type_identity_t<V>& defaultValue) {
        const V* value = dict.find(key);
        return value ? *value : defaultValue;
    }
    // Calls the maker only when the key is missing.
    template <class K, class V, class Maker>
        requires(std::is_invocable_r_v<V, Maker>)
    static V getOrElse(const OrderedMap<K, V>& dict, const std::type_identity_t<K>& key, Maker defaultValue) {
        const V* value = dict.find(key);
        return value ? *value : defaultValue();
    }
    template <class K, class V>
    static void ensureKey(OrderedMap<K, V>& dict, const std::type_identity_t<K>& key,
                          std::type_identity_t<V> defaultValue = {}) {
        if (!dict.contains(key)) dict.add(key, std::move(defaultValue));
    }
    template <class K, class List, class Item>
    static void listAppend(OrderedMap<K, List>& dict, const std::type_identity_t<K>& key, Item&& value) {
        dict[key].push_back(std::forward<Item>(value));
    }
    template <class K, class Set, class Item>
    static void setInsert(OrderedMap<K, Set>& dict, const std::type_identity_t<K>& key, Item&& value) {
        dict[key].insert(std::forward<Item>(value));
    }
    // The first key with this value; tells whether there is one.
    template <class K, class V>
    static bool keyOf(const OrderedMap<K, V>& dict, const std::type_identity_t<V>& value, K& key) {
        for (const auto& [there, held] : dict) {
            if (!same(held, value)) continue;
            key = there;
            return true;
        }
        key = {};
        return false;
    }
    template <class K1, class K2, class V>
    static std::vector<V> flattenValues(const OrderedMap<K1, OrderedMap<K2, V>>& dict) {
        std::vector<V> list;
        flattenValuesNonAlloc(dict, list);
        return list;
    }
    // The same into a list that is used again and again; it should come empty.
    template <class K1, class K2, class V>
    static void flattenValuesNonAlloc(const OrderedMap<K1, OrderedMap<K2, V>>& dict, std::vector<V>& list) {
        if (!list.empty()) LogUtil::logError("Error: Expected empty collection buffer");
        list.clear();
        for (const auto& [outer, inner] : dict)
            for (const auto& [key, value] : inner) list.push_back(value);
    }
};

}  // namespace TorqEngine
