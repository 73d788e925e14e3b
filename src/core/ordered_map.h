/*
 * Keeps entries in a hash table for lookup and threads them on a doubly linked list for the order
 * of arrival. The links and key pointers are raw addresses into the table, which hold because
 * `std::unordered_map` never moves its elements, even when it grows. `insert` appends to the list,
 * and `remove` mends it before an entry dies. Changes to the set of entries raise a counter, which
 * walks compare with the value they started from.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <unordered_map>
#include <utility>

#include "core/compare.h"
#include "core/errors.h"

namespace TorqEngine {

// A dictionary that is walked in the order in which its keys came in. Writing to a key that is there keeps its place.
// Entries never move in memory. A walk fails on its next step after an insertion or a removal.
template <class K, class V>
class OrderedMap {
    struct Node {
        template <class... A>
        explicit Node(A&&... args) : value(std::forward<A>(args)...) {}
        V value;
        // Points at the table's own key, which has an address only once the node is in; `insert`
        // sets it.
        const K* key = nullptr;
        Node* previous = nullptr;
        Node* next = nullptr;
    };

public:
    // What a walk yields: `for (auto& [key, value] : map)`.
    template <class Value>
    struct Entry {
        const K& first;
        // A reference, so the value can be changed even through a `const auto&` entry of a map
        // that is not const.
        Value& second;
    };
    template <class Value>
    class Walk {
    public:
        using value_type = Entry<Value>;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::input_iterator_tag;
        using reference = Entry<Value>;
        using pointer = void;

        Walk() = default;
        Walk(const OrderedMap* map, Node* node) : map_(map), node_(node), edits_(map->edits_) {}
        Entry<Value> operator*() const { return {*node_->key, node_->value}; }
        Walk& operator++() {
            // Checked before the node is touched, since it may be gone. Leaving the loop right
            // after a removal is therefore fine, and overwriting a value with `set` does not count
            // as a change.
            if (edits_ != map_->edits_)
                throw InvalidOperationError("Collection was modified; enumeration operation may not execute.");
            node_ = node_->next;
            return *this;
        }
        // A copy takes the step first, so a walk that throws stays where it was.
        Walk operator++(int) { return std::exchange(*this, ++Walk(*this)); }
        // The end is the null node, which the last entry's `next` reaches by itself.
        bool operator==(const Walk& other) const { return node_ == other.node_; }

    private:
        const OrderedMap* map_ = nullptr;
        Node* node_ = nullptr;
        std::size_t edits_ = 0;
    };
    using iterator = Walk<V>;
    using const_iterator = Walk<const V>;
    using key_type = K;
    using mapped_type = V;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<K, V>> entries) {
        // A repeated key keeps its first place and takes the last value: {1, a}, {2, b}, {1, c} is
        // walked as 1: c, 2: b.
        for (const auto& [key, value] : entries) set(key, value);
    }
    // Entries are added anew, because copied nodes would still link to those of the other map.
    OrderedMap(const OrderedMap& other) { *this = other; }
    OrderedMap(OrderedMap&& other) noexcept { swap(other); }
    OrderedMap& operator=(const OrderedMap& other) {
        if (this == &other) return *this;
        clear();
        for (const auto& [key, value] : other) add(key, value);
        return *this;
    }
    OrderedMap& operator=(OrderedMap&& other) noexcept {
        // The temporary takes the other's entries and leaves it empty, then carries this map's old
        // ones away. Moving a map onto itself keeps its content.
        OrderedMap(std::move(other)).swap(*this);
        return *this;
    }

    std::size_t size() const { return nodes_.size(); }
    bool empty() const { return nodes_.empty(); }
    bool contains(const K& key) const { return nodes_.contains(key); }
    V* find(const K& key) {
        const auto at = nodes_.find(key);
        return at == nodes_.end() ? nullptr : &at->second.value;
    }
    const V* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    V& at(const K& key) {
        if (V* value = find(key)) return *value;
        throw KeyNotFoundError("The given key '" + toText(key) + "' was not present in the dictionary.");
    }
    const V& at(const K& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    // A missing key is added with an empty value, zero for a number, and that insertion ends
    // running walks.
    V& operator[](const K& key) { return insert(key).first; }

    // Adds a key that must be new.
    V& add(const K& key, V value) {
        // If the key is there, its value stays untouched and the call throws.
        auto [at, added] = insert(key, std::move(value));
        if (!added) throw ArgumentError("An item with the same key has already been added. Key: " + toText(key));
        return at;
    }
    void set(const K& key, V value) {
        if (V* there = find(key))
            *there = std::move(value);
        else
            insert(key, std::move(value));
    }
    bool remove(const K& key) {
        const auto at = nodes_.find(key);
        if (at == nodes_.end()) return false;
        // Taking B out of A, B, C links A to C both ways; at either end `first_` or `last_` moves
        // instead.
        Node& node = at->second;
        (node.previous ? node.previous->next : first_) = node.next;
        (node.next ? node.next->previous : last_) = node.previous;
        ++edits_;
        // Comes last, as it destroys the node whose links were read above.
        nodes_.erase(at);
        return true;
    }
    void clear() {
        ++edits_;
        first_ = last_ = nullptr;
        nodes_.clear();
    }
    // Growing the table leaves nodes where they are, so walks go on.
    void reserve(std::size_t count) { nodes_.reserve(count); }

    iterator begin() { return {this, first_}; }
    iterator end() { return {this, nullptr}; }
    const_iterator begin() const { return {this, first_}; }
    const_iterator end() const { return {this, nullptr}; }

    // Equal when both hold the same entries in the same order.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
        if (a.size() != b.size()) return false;
        // Sizes are equal here, so `y` has a node wherever `x` has one.
        for (Node *x = a.first_, *y = b.first_; x; x = x->next, y = y->next)
            if (!equals(*x->key, *y->key) || !equals(x->value, y->value)) return false;
        return true;
    }

private:
    template <class... A>
    std::pair<V&, bool> insert(const K& key, A&&... value) {
        // Builds the value in place, and does nothing when the key exists.
        const auto [at, added] = nodes_.try_emplace(key, std::forward<A>(value)...);
        Node& node = at->second;
        if (added) {
            node.key = &at->first;
            node.previous = last_;
            (last_ ? last_->next : first_) = &node;
            last_ = &node;
            ++edits_;
        }
        return {node.value, added};
    }
    void swap(OrderedMap& other) noexcept {
        // Swapping tables keeps the addresses of their nodes, so the list ends can simply change
        // sides.
        nodes_.swap(other.nodes_);
        std::swap(first_, other.first_);
        std::swap(last_, other.last_);
        // Both counters rise instead of being swapped, so walks over either map fail on their next
        // step.
        ++edits_;
        ++other.edits_;
    }

    std::unordered_map<K, Node, Hash<K>, Equal<K>> nodes_;
    Node* first_ = nullptr;
    Node* last_ = nullptr;
    std::size_t edits_ = 0;
};

}  // namespace TorqEngine
