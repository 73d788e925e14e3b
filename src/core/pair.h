#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>
#include <utility>

#include "core/compare.h"
#include "core/text.h"

namespace TorqEngine {
inline namespace datastructure {

// Two values that are equal, hashed and ordered together, the first before the second. Pairs are keys and entries all
// over the game, so their hashes are part of the rules: keep them.
template <class A, class B>
struct Pair {
    A a;
    B b;

    friend bool operator==(const Pair& x, const Pair& y) { return same(x.a, y.a) && same(x.b, y.b); }
    int compareTo(const Pair& other) const { return same(a, other.a) ? compare(b, other.b) : compare(a, other.a); }
    std::int32_t hash() const {
        const auto wide = static_cast<std::int64_t>(hashOf(a)) * (std::int64_t{1} << 32) + hashOf(b);
        return static_cast<std::int32_t>(wide ^ wide >> 32);
    }
    std::string toString() const { return "(" + toText(a) + ", " + toText(b) + ")"; }
    // The same order, for what takes a comparison.
    static auto getComparer() {
        return [](const Pair& x, const Pair& y) { return x.compareTo(y); };
    }
};

template <class A, class B>
Pair(A, B) -> Pair<A, B>;

template <class A, class B>
using ComparablePair = Pair<A, B>;

// A pair and a third value.
template <class A, class B, class C>
struct Triplet {
    Triplet() = default;
    Triplet(A a, B b, C c) : ab{std::move(a), std::move(b)}, c(std::move(c)) {}

    const A& a() const { return ab.a; }
    const B& b() const { return ab.b; }

    friend bool operator==(const Triplet& x, const Triplet& y) { return x.ab == y.ab && same(x.c, y.c); }
    int compareTo(const Triplet& other) const { return ab == other.ab ? compare(c, other.c) : ab.compareTo(other.ab); }
    std::int32_t hash() const { return textHash(std::to_string(ab.hash()) + std::to_string(hashOf(c))); }
    std::string toString() const { return "(" + ab.toString() + ", " + toText(c) + ")"; }

    Pair<A, B> ab;
    C c;
};

template <class A, class B, class C>
using ComparableTriplet = Triplet<A, B, C>;

// Small keys with named members, written to saves and tables under these names.
struct IntPair {
    std::int32_t value1 = 0;
    std::int32_t value2 = 0;

    bool operator==(const IntPair&) const = default;
    std::string toString() const;
};
BOOST_DESCRIBE_STRUCT(IntPair, (), (value1, value2))

struct StringIntPair {
    std::string key;
    std::int32_t value = 0;

    bool operator==(const StringIntPair&) const = default;
    std::string toString() const;
};
BOOST_DESCRIBE_STRUCT(StringIntPair, (), (key, value))

struct StringPair {
    std::string key;
    std::string value;

    bool operator==(const StringPair&) const = default;
    std::string toString() const;
};
BOOST_DESCRIBE_STRUCT(StringPair, (), (key, value))

}  // namespace datastructure
}  // namespace TorqEngine
