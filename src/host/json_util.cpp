#include "host/json_util.h"

#include <charconv>
#include <cmath>

#include "core/parse.h"

namespace Kelmar::inline Serialization {
namespace {

[[noreturn]] void mismatch(const JsonUtil::Json& value, std::string_view path, const char* wanted) {
    throw TypeCastError(std::string(path) + " is " + std::string(to_string(value.kind())) + ", not " + wanted);
}

double numberAt(const JsonUtil::Json& value, std::string_view path) {
    if (value.is_number()) return value.to_number<double>();
    if (const auto* text = value.if_string()) {
        const std::string_view digits = trimmed(*text);
        double number = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        if (error == std::errc() && end == digits.data() + digits.size()) return number;
        throw FormatError(std::string(path) + " is no number: " + std::string(digits));
    }
    mismatch(value, path, "a number");
}

}  // namespace

const JsonRules& JsonUtil::rules() {
    static const JsonRules rules{.enums = JsonRules::Enums::Marked,
                                 .dates = JsonRules::Dates::Ticks,
                                 .unknownMembers = JsonRules::Unknown::Ignored,
                                 .ignoreCase = true,
                                 .quotedBigIntegers = true,
                                 .keepElements = true};
    return rules;
}

const JsonRules& JsonUtil::nullIgnoreRules() {
    static const JsonRules ignoring = [] {
        JsonRules rules = JsonUtil::rules();
        rules.skipNulls = true;
        return rules;
    }();
    return ignoring;
}

JsonUtil::Json JsonUtil::deserialize(std::string_view text) {
    Json root = parseJson(text);
    if (!root.is_object()) throw JsonError("The text holds " + std::string(to_string(root.kind())) + ", not an object");
    return root;
}

const JsonUtil::Json* JsonUtil::at(const Json& data, std::string_view path) {
    const Json* found = &data;
    while (found && !path.empty()) {
        if (path.front() == '[') {
            const std::size_t close = std::min(path.find(']'), path.size());
            const auto index = parseInteger(path.substr(1, close - 1));
            const auto* list = found->if_array();
            found = list && index && *index >= 0 ? list->if_contains(static_cast<std::size_t>(*index)) : nullptr;
            path.remove_prefix(std::min(close + 1, path.size()));
        } else {
            if (path.front() == '.') path.remove_prefix(1);
            const std::size_t end = std::min(path.find_first_of(".["), path.size());
            const auto* members = found->if_object();
            found = members ? members->if_contains(path.substr(0, end)) : nullptr;
            path.remove_prefix(end);
        }
    }
    return found;
}

const JsonUtil::Json* JsonUtil::object(const Json& data, std::string_view path) {
    const Json* found = at(data, path);
    if (found && !found->is_object()) mismatch(*found, path, "an object");
    return found;
}

int JsonUtil::getInt(const Json& data, std::string_view path, int defaultValue) {
    const std::int64_t number = getLong(data, path, defaultValue);
    if (number < INT32_MIN || number > INT32_MAX) throw FormatError(std::string(path) + " does not fit into 32 bits");
    return static_cast<int>(number);
}

std::int64_t JsonUtil::getLong(const Json& data, std::string_view path, std::int64_t defaultValue) {
    const Json* found = at(data, path);
    if (!found) return defaultValue;
    if (const auto* whole = found->if_int64()) return *whole;
    if (const auto* text = found->if_string())
        if (const auto whole = parseInteger(*text)) return *whole;
    const double rounded = std::nearbyint(numberAt(*found, path));  // halves to the even neighbour
    if (!(std::abs(rounded) < 9.2e18)) throw FormatError(std::string(path) + " does not fit into 64 bits");
    return static_cast<std::int64_t>(rounded);
}

float JsonUtil::getFloat(const Json& data, std::string_view path, float defaultValue) {
    return static_cast<float>(getDouble(data, path, defaultValue));
}

double JsonUtil::getDouble(const Json& data, std::string_view path, double defaultValue) {
    const Json* found = at(data, path);
    return found ? numberAt(*found, path) : defaultValue;
}

std::string JsonUtil::getString(const Json& data, std::string_view path, const std::string& defaultValue) {
    const Json* found = at(data, path);
    if (!found) return defaultValue;
    if (found->is_null()) return {};
    if (const auto* text = found->if_string()) return std::string(*text);
    if (const auto* flag = found->if_bool()) return toText(*flag);
    if (const auto* whole = found->if_int64()) return toText(*whole);
    if (found->is_number()) return toText(numberAt(*found, path));
    mismatch(*found, path, "a text");
}

const boost::json::array* JsonUtil::getJArray(const Json& data, std::string_view path) {
    const Json* found = at(data, path);
    if (found && !found->is_array()) mismatch(*found, path, "a list");
    return found ? found->if_array() : nullptr;
}

}  // namespace Kelmar::inline Serialization
