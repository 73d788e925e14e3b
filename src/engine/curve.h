#pragma once

#include <vector>

#include "engine/components.h"

namespace engine {

enum class CurveWrap { Hold, Repeat, Swing };
BOOST_DESCRIBE_ENUM(CurveWrap, Hold, Repeat, Swing)

// A value over time. In templates a list of [time, value], or an object with `keys`, `linear` and `wrap`.
class Curve {
public:
    struct Key {
        float time, value;
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    Curve(std::vector<Key> keys, bool linear = false, CurveWrap wrap = CurveWrap::Hold)
        : keys_(std::move(keys)), linear_(linear), wrap_(wrap) {}
    static Curve parse(const boost::json::value& from);

    float at(float time) const;
    float length() const { return keys_.empty() ? 0 : keys_.back().time; }
    bool empty() const { return keys_.empty(); }
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> keys_;
    bool linear_ = false;
    CurveWrap wrap_ = CurveWrap::Hold;
};

}  // namespace engine

template <>
struct TorqEngine::DescribeType<engine::Curve> {
    static void describe(Type& type);
};
