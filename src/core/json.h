#pragma once

#include <boost/json/value.hpp>
#include <functional>
#include <string>
#include <string_view>

#include "core/errors.h"
#include "core/type.h"

namespace TorqEngine {

// A text that is no JSON, or JSON that does not fit what it is read into. The message names the place.
struct JsonError : FormatError {
    using FormatError::FormatError;
};

// How one kind of file writes its values. Saves, tables and templates each have their own rules over one reader and
// one writer.
struct JsonRules {
    enum class Enums { Names, Marked };  // `Marked`: numbers, except where the enumeration says `savedByName`
    enum class Dates { Ticks, Text };
    enum class Unknown { Ignored, Errors };

    Enums enums = Enums::Names;
    Dates dates = Dates::Text;
    Unknown unknownMembers = Unknown::Errors;
    bool ignoreCase = false;         // member names match exactly, then ignoring case
    bool quotedBigIntegers = false;  // refuses a big integer that is no text
    bool positional = false;         // a record may be a list of its members' values: [40, 20] for a vector
    bool keepElements = false;       // what a list or map already holds stays, and new elements are added
    bool skipUnknownNames = false;   // a name that an enumeration doesn't know is -1; a map leaves such a key out
    bool skipNulls = false;          // absent members are not written, and null leaves a member as it is

    // Reads a value that this library doesn't know, or that the caller reads in its own way. Returns whether it did.
    // Asked only for types of the kind `Other` unless `readsAll` is set.
    std::function<bool(const Type&, void* target, const boost::json::value&)> read;
    std::function<bool(const Type&, const void* value, std::string& out)> write;
    bool readsAll = false;
};

// Parses a text into a tree. Integers beyond 64 bits and anything after the value are errors.
boost::json::value parseJson(std::string_view text);

// Reads JSON into an existing value: members that the text does not name stay as they are.
void readJson(const Type& type, void* target, const boost::json::value& from, const JsonRules& rules);
void readJson(const Type& type, void* target, std::string_view text, const JsonRules& rules);
template <class T, class From>
void readJson(T& target, const From& from, const JsonRules& rules) {
    if constexpr (std::is_convertible_v<const From&, std::string_view>)
        readJson(typeOf<T>(), &target, std::string_view(from), rules);
    else
        readJson(typeOf<T>(), &target, from, rules);
}

// Compact JSON. Texts that are not UTF-8 and numbers that JSON doesn't know are mended on the way, so that whatever was
// written can be read.
void writeJson(const Type& type, const void* value, const JsonRules& rules, std::string& out);
template <class T>
std::string writeJson(const T& value, const JsonRules& rules) {
    std::string out;
    writeJson(typeOf<T>(), &value, rules, out);
    return out;
}
void writeJsonText(std::string_view text, std::string& out);

}  // namespace TorqEngine
