#include "engine/curve.h"

#include <boost/json/object.hpp>
#include <cmath>

#include "core/json.h"

namespace engine {

Curve Curve::parse(const boost::json::value& from) {
    Curve curve;
    const JsonRules rules;
    const boost::json::value* keys = &from;
    if (from.is_object())
        for (const auto& [name, value] : from.get_object()) {
            if (name == "keys")
                keys = &value;
            else if (name == "linear")
                readJson(curve.linear_, value, rules);
            else if (name == "wrap")
                readJson(curve.wrap_, value, rules);
            else
                throw FormatError("a curve has no \"" + std::string(name) + "\"");
        }
    std::vector<std::vector<float>> pairs;
    readJson(pairs, *keys, rules);
    for (const auto& pair : pairs) {
        if (pair.size() != 2 || (!curve.keys_.empty() && pair[0] < curve.keys_.back().time))
            throw FormatError("a curve is a list of [time, value] in the order of time");
        curve.keys_.push_back({pair[0], pair[1]});
    }
    return curve;
}

float Curve::at(float time) const {
    if (keys_.empty()) return 0;
    if (const float length = this->length(); length > 0 && wrap_ != CurveWrap::Hold && (time > length || time < 0)) {
        const float turns = std::floor(time / length);
        time -= turns * length;
        if (wrap_ == CurveWrap::Swing && static_cast<long>(turns) % 2 != 0) time = length - time;
    }
    if (time <= keys_.front().time) return keys_.front().value;
    for (std::size_t i = 1; i < keys_.size(); ++i) {
        const Key &a = keys_[i - 1], &b = keys_[i];
        if (time >= b.time) continue;
        const float t = (time - a.time) / (b.time - a.time);
        return lerp(a.value, b.value, linear_ ? t : t * t * (3 - 2 * t));
    }
    return keys_.back().value;
}

}  // namespace engine

void TorqEngine::DescribeType<engine::Curve>::describe(Type& type) {
    type.kind = Type::Kind::Other;
    type.extension = new engine::FieldKind([](void* field, const boost::json::value& from) {
        *static_cast<engine::Curve*>(field) = engine::Curve::parse(from);
    });
}
