#pragma once

#include <functional>
#include <iterator>
#include <vector>

#include "core/containers/hash_set.h"
#include "core/pair.h"

namespace TorqEngine {

// Operations on anything that can be walked.
class EnumerableExtension {
    template <class E>
    using Element = std::ranges::range_value_t<E>;
    template <class E, class F>
    using Result = std::decay_t<std::invoke_result_t<F&, std::ranges::range_reference_t<E>>>;

public:
    template <class E, class Action>
    static void forEach(E&& sequence, Action action) {
        for (auto&& element : sequence) action(element);
    }
    template <class E, class Action>
    static void forEachIdx(E&& sequence, Action action) {
        int index = 0;
        for (auto&& element : sequence) action(index++, element);
    }

    template <class E, class SelectFn>
    static auto toList(E&& enumerable, SelectFn selectFn) {
        return toListWhere(
            enumerable, [](const auto&) { return true; }, selectFn);
    }
    template <class E, class Predicate>
    static auto toListWhere(E&& enumerable, Predicate predicate) {
        return toListWhere(enumerable, predicate, [](const auto& element) { return element; });
    }
    template <class E, class Predicate, class SelectFn>
    static auto toListWhere(E&& enumerable, Predicate predicate, SelectFn selectFn) {
        std::vector<Result<E, SelectFn>> list;
        for (auto&& element : enumerable)
            if (predicate(element)) list.push_back(selectFn(element));
        return list;
    }
    template <class E, class SelectFn>
    static auto toSet(E&& enumerable, SelectFn selectFn) {
        HashSet<Result<E, SelectFn>> set;
        for (auto&& element : enumerable) set.insert(selectFn(element));
        return set;
    }
    template <class T, class E>
    static void addRange(HashSet<T>& set, const E& values) {
        for (const auto& value : values) set.insert(value);
    }
    template <class E, class Filter>
    static void partition(E&& enumerable, Filter filter, std::vector<Element<E>>& trueList,
                          std::vector<Element<E>>& falseList) {
        trueList = {};
        falseList = {};
        for (auto&& element : enumerable) (filter(element) ? trueList : falseList).push_back(element);
    }

    template <class E>
    static bool isDistinct(E&& enumerable) {
        return isDistinct(enumerable, [](const auto& element) { return element; });
    }
    template <class E, class SelectFn>
    static bool isDistinct(E&& enumerable, SelectFn selectFn) {
        HashSet<Result<E, SelectFn>> seen;
        for (auto&& element : enumerable)
            if (!seen.insert(selectFn(element)).second) return false;
        return true;
    }

    // Positions count from 0; -1 is none.
    template <class E>
    static int indexOf(E&& enumerable, const Element<E>& element) {
        return firstIndexOf(enumerable, [&](const auto& there) { return same(there, element); });
    }
    template <class E, class Key, std::invocable<Element<E>> KeySelector>
    static int indexOf(E&& enumerable, const Key& element, KeySelector keySelector) {
        return indexOf(enumerable, element, keySelector, &same<Key>);
    }
    // `comparer` tells whether two are equal.
    template <class E, std::predicate<Element<E>, Element<E>> Comparer>
    static int indexOf(E&& enumerable, const Element<E>& element, Comparer comparer) {
        return firstIndexOf(enumerable, [&](const auto& there) { return comparer(there, element); });
    }
    template <class E, class Key, class KeySelector, class Comparer>
    static int indexOf(E&& enumerable, const Key& element, KeySelector keySelector, Comparer comparer) {
        return firstIndexOf(enumerable, [&](const auto& there) { return comparer(keySelector(there), element); });
    }
    template <class E, class Predicate>
    static int firstIndexOf(E&& enumerable, Predicate predicate) {
        int index = 0;
        for (auto&& element : enumerable) {
            if (predicate(element)) return index;
            ++index;
        }
        return -1;
    }

    // The first of those whose key is smallest or largest; an empty element when there is none.
    template <class E, class Selector>
    static Element<E> firstMinElement(E&& sequence, Selector selector) {
        return firstExtreme(sequence, selector, -1).b;
    }
    template <class E, class Selector>
    static Element<E> firstMaxElement(E&& sequence, Selector selector) {
        return firstExtreme(sequence, selector, 1).b;
    }
    // The smallest or largest key itself.
    template <class E, class Selector>
    static auto minOrDefault(E&& sequence, Selector selector) {
        return firstExtreme(sequence, selector, -1).a;
    }
    template <class E, class Selector>
    static auto maxOrDefault(E&& sequence, Selector selector) {
        return firstExtreme(sequence, selector, 1).a;
    }

    // Lazy sequences: each walk of the result walks the sources anew. Sources given by name are not copied.
    template <class E>
    static auto zipWithIndex(E&& e) {
        return zipWith(Counting{}, std::forward<E>(e), [](int index, const auto& element) {
            return Pair<int, Element<E>>{index, element};
        });
    }
    template <class E, class SelectFn>
    static auto zipWith(E&& e, SelectFn selectFn) {
        return zipWith(Counting{}, std::forward<E>(e), [selectFn](int, const auto& element) {
            return Pair<Element<E>, Result<E, SelectFn>>{element, selectFn(element)};
        });
    }
    // Ends with the shorter source.
    template <class EA, class EB, class ZipFn>
    static auto zipWith(EA&& ea, EB&& eb, ZipFn zipFn) {
        return Zip<EA, EB, ZipFn>{std::forward<EA>(ea), std::forward<EB>(eb), zipFn};
    }

private:
    template <class E, class Selector>
    static auto firstExtreme(E&& sequence, Selector selector, int sign) {
        Pair<Result<E, Selector>, Element<E>> best{};
        bool first = true;
        for (auto&& element : sequence) {
            Result<E, Selector> key = selector(element);
            if (!first && compare(key, best.a) * sign <= 0) continue;
            first = false;
            best = {std::move(key), element};
        }
        return best;
    }

    // 0, 1, 2 and so on.
    struct Counting {
        struct Walk {
            int number = 0;
            int operator*() const { return number; }
            Walk& operator++() { return ++number, *this; }
            bool operator==(const Walk&) const { return false; }
        };
        Walk begin() const { return {}; }
        Walk end() const { return {}; }
    };

    template <class A, class B, class ZipFn>
    struct Zip {
        A a;  // a reference where the source was given by name
        B b;
        ZipFn zipFn;

        template <class E>
        using Begin = decltype(std::begin(std::declval<const E&>()));
        template <class E>
        using End = decltype(std::end(std::declval<const E&>()));
        struct Walk {
            using value_type = std::decay_t<decltype(std::declval<const ZipFn&>()(*std::declval<Begin<A>&>(),
                                                                                  *std::declval<Begin<B>&>()))>;
            using difference_type = std::ptrdiff_t;

            Begin<A> a;
            End<A> endA;
            Begin<B> b;
            End<B> endB;
            const ZipFn* zipFn;

            auto operator*() const { return (*zipFn)(*a, *b); }
            Walk& operator++() {
                if (++a != endA) ++b;
                return *this;
            }
            void operator++(int) { ++*this; }
            bool operator==(std::default_sentinel_t) const { return a == endA || b == endB; }
        };
        Walk begin() const { return {std::begin(a), std::end(a), std::begin(b), std::end(b), &zipFn}; }
        std::default_sentinel_t end() const { return {}; }
    };
};

}  // namespace TorqEngine
