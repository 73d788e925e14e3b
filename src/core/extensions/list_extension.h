#pragma once

#include <string>
#include <vector>

#include "core/value.h"

namespace TorqEngine {

// Operations on lists. Callbacks get copies and may change the list: its length is read before each step.
class ListExtension {
public:
    template <class T, class Action>
    static void forLoop(const std::vector<T>& sequence, Action action) {
        for (std::size_t i = 0; i < sequence.size(); ++i) action(T(sequence[i]));
    }
    template <class T, class Predicate, class Action>
    static void forLoopWhere(const std::vector<T>& sequence, Predicate predicate, Action action) {
        forLoop(sequence, [&](const T& item) {
            if (predicate(item)) action(item);
        });
    }
    template <class T, class Predicate>
    static bool any(const std::vector<T>& sequence, Predicate predicate) {
        for (std::size_t i = 0; i < sequence.size(); ++i)
            if (predicate(T(sequence[i]))) return true;
        return false;
    }
    template <class T, class MapFn>
    static auto map(const std::vector<T>& sequence, MapFn mapFn) {
        return mapWithIndex(sequence, [&](int, const T& item) { return mapFn(item); });
    }
    template <class T, class MapFn>
    static auto mapWithIndex(const std::vector<T>& sequence, MapFn mapFn) {
        std::vector<std::decay_t<std::invoke_result_t<MapFn&, int, const T&>>> list;
        list.reserve(sequence.size());
        for (std::size_t i = 0; i < sequence.size(); ++i) list.push_back(mapFn(static_cast<int>(i), T(sequence[i])));
        return list;
    }

    template <class T>
    static bool isNullOrEmpty(const std::vector<T>& list) {
        return list.empty();
    }
    template <class T>
    static const T& last(const std::vector<T>& list) {
        if (list.empty()) throw IndexError();
        return list.back();
    }
    template <class T>
    static T removeLast(std::vector<T>& list) {
        return removeAt(list, list.size() - 1);
    }
    // Asks about every item from the last to the first; tells whether one was removed.
    template <class T, class Where>
    static bool removeWhere(std::vector<T>& list, Where where) {
        bool removed = false;
        for (std::size_t i = list.size(); i-- > 0;) {
            if (i >= list.size() || !where(T(list[i])) || i >= list.size()) continue;
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
            removed = true;
        }
        return removed;
    }
    // The first of those whose key is smallest or largest; an empty item when there is none.
    template <class T, class Selector>
    static T minElement(const std::vector<T>& list, Selector selector) {
        return extreme(list, selector, -1);
    }
    template <class T, class Selector>
    static T maxElement(const std::vector<T>& list, Selector selector) {
        return extreme(list, selector, 1);
    }

    // Items of a more general type are taken for what the list holds; one that is something else fails.
    template <class T, class Range>
    static void addRange(std::vector<T>& list, const Range& range) {
        for (const auto& item : range) {
            if constexpr (std::convertible_to<decltype(item), T>)
                list.push_back(item);
            else
                list.push_back(Value(item).template get<T>());
        }
    }
    template <class T>
    static std::vector<T> empty() {
        return {};
    }
    // Drops the empty texts at the end.
    static void trimRight(std::vector<std::string>& list);

    template <class T>
    static const T& random(const std::vector<T>& list) {
        if (list.empty()) throw IndexError();
        return list[randomIndex(list.size())];
    }
    template <class T>
    static T removeRandom(std::vector<T>& list) {
        return removeAt(list, randomIndex(list.size()));
    }

private:
    static std::size_t randomIndex(std::size_t count);

    template <class T>
    static T removeAt(std::vector<T>& list, std::size_t index) {
        if (index >= list.size()) throw IndexError();
        T item = std::move(list[index]);
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(index));
        return item;
    }
    template <class T, class Selector>
    static T extreme(const std::vector<T>& list, Selector selector, int sign) {
        if (list.empty()) return {};
        T best = list[0];
        auto bestKey = selector(best);
        for (std::size_t i = 1; i < list.size(); ++i) {
            T item = list[i];
            auto key = selector(item);
            if (compare(key, bestKey) * sign <= 0) continue;
            best = std::move(item);
            bestKey = std::move(key);
        }
        return best;
    }
};

// Steps through a list whose end is followed by its beginning.
class ExtendedListExtension {
public:
    template <class T>
    static T circularNext(const std::vector<T>& list, const T& current) {
        return list[(indexOf(list, current) + 1) % list.size()];
    }
    // The next item that meets the condition; `current` itself when no other does.
    template <class T, class Condition>
    static T circularNext(const std::vector<T>& list, const T& current, Condition condition) {
        std::size_t i = indexOf(list, current);
        do i = (i + 1) % list.size();
        while (!condition(list[i]) && !same(list[i], current));
        return list[i];
    }

private:
    template <class T>
    static std::size_t indexOf(const std::vector<T>& list, const T& current) {
        for (std::size_t i = 0; i < list.size(); ++i)
            if (same(list[i], current)) return i;
        throw ArgumentError("Specified argument was out of the range of valid values. (Parameter 'current')");
    }
};

}  // namespace TorqEngine
