/*
 * Looks up pairs from the left or the right through two dictionaries, one for each direction. The
 * reverse one is either derived from the first or handed in ready made. Both are held as const, so
 * a mapping never changes them itself.
 */
#pragma once

#include <vector>

#include "core/object.h"
#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace datastructure {

// A dictionary that can be read from both sides. It shares the dictionaries that it is made from.
template <class Left, class Right>
class Mapping {
    using Dict = OrderedMap<Left, Right>;
    using ReverseDict = OrderedMap<Right, Left>;

public:
    explicit Mapping(Ref<const Dict> dict) : dict_(std::move(dict)) {
        auto reverse = std::make_shared<ReverseDict>();
        // Reads dict_, as the parameter has been moved from; it must not be null. The reverse is
        // filled just once and does not follow later changes to the shared dictionary.
        for (const auto& [left, right] : *dict_) reverse->add(right, left);
        reverseDict_ = reverse;
    }
    // Takes both as they are, without checking that they mirror each other.
    Mapping(Ref<const Dict> dict, Ref<const ReverseDict> reverseDict)
        : dict_(std::move(dict)), reverseDict_(std::move(reverseDict)) {}
    // Every element with its position.
    static Mapping fromList(const std::vector<Right>& values) {
        auto dict = std::make_shared<Dict>();
        // The size before adding is the next position, so two values get 0 and 1.
        for (const Right& value : values) dict->add(static_cast<Left>(dict->size()), value);
        return Mapping(dict);
    }

    // Left and Right must be different types, or these two operators would clash.
    const Right& operator[](const Left& left) const { return dict_->at(left); }
    const Left& operator[](const Right& right) const { return reverseDict_->at(right); }
    std::vector<Left> lefts() const { return keys(*dict_); }
    std::vector<Right> rights() const { return keys(*reverseDict_); }

private:
    template <class K, class V>
    static std::vector<K> keys(const OrderedMap<K, V>& map) {
        std::vector<K> all;
        for (const auto& entry : map) all.push_back(entry.first);
        return all;
    }

    Ref<const Dict> dict_;
    Ref<const ReverseDict> reverseDict_;
};

}  // namespace datastructure
}  // namespace TorqEngine
