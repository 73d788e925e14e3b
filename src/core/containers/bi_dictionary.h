#pragma once

#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace datastructure {

// Partners that are found from either side. Everybody has one partner at most.
template <class A, class B>
class BiDictionary {
public:
    const B& operator[](const A& a) const { return forward_.at(a); }
    const A& operator[](const B& b) const { return backward_.at(b); }
    bool contains(const A& a) const { return forward_.contains(a); }
    bool contains(const B& b) const { return backward_.contains(b); }

    // Joins two, who leave their old partners.
    void set(A a, B b) {
        if (const B* old = forward_.find(a)) backward_.remove(*old);
        if (const A* old = backward_.find(b)) forward_.remove(*old);
        forward_.set(a, b);
        backward_.set(b, a);
    }
    void set(B b, A a) { set(std::move(a), std::move(b)); }
    // Joins two who must both be new.
    void add(const A& a, const B& b) {
        if (backward_.contains(b))
            throw ArgumentError("An item with the same key has already been added. Key: " + toText(b));
        forward_.add(a, b);
        backward_.add(b, a);
    }

private:
    OrderedMap<A, B> forward_;
    OrderedMap<B, A> backward_;
};

}  // namespace datastructure
}  // namespace TorqEngine
