#pragma once

#include "core/json.h"

namespace Kelmar::inline Serialization {

using namespace TorqEngine;

// How the game writes whatever it stores or sends, and reads it back: big integers as texts, dates as ticks, and those
// enumerations by name that say so. Unknown members are passed over, for files of other versions. Any thread may call.
class JsonUtil {
public:
    using Json = boost::json::value;

    static const JsonRules& rules();
    static const JsonRules& nullIgnoreRules();  // the same without members that are absent

    template <class T>
    static std::string serialize(const T& value) {
        return writeJson(value, rules());
    }
    template <class T>
    static T deserialize(std::string_view text) {
        T value{};
        readJson(value, text, rules());
        return value;
    }
    static Json deserialize(std::string_view text);  // an object, as a tree
    template <class T>
    static T convert(const Json& from) {
        T value{};
        readJson(value, from, rules());
        return value;
    }

    // What lies at a path such as "Worlds[2].name". The default is for a path without anything; a value of the wrong
    // kind is an error.
    static int getInt(const Json& data, std::string_view path, int defaultValue);
    static std::int64_t getLong(const Json& data, std::string_view path, std::int64_t defaultValue);
    static float getFloat(const Json& data, std::string_view path, float defaultValue);
    static double getDouble(const Json& data, std::string_view path, double defaultValue);
    static std::string getString(const Json& data, std::string_view path, const std::string& defaultValue);
    // None when nothing is there.
    static const boost::json::array* getJArray(const Json& data, std::string_view path);
    template <class T>
    static T getObject(const Json& data, std::string_view path, const T& defaultValue) {
        const Json* found = object(data, path);
        return found ? convert<T>(*found) : defaultValue;
    }
    template <class K, class V, class Default>
    static OrderedMap<K, V> getDictionary(const Json& data, std::string_view path, Default defaultValue) {
        const Json* found = object(data, path);
        return found ? convert<OrderedMap<K, V>>(*found) : defaultValue();
    }
    template <class T, class Default>
    static std::vector<T> getList(const Json& data, std::string_view path, Default defaultValue) {
        return getList<T>(data, path, &JsonUtil::convert<T>, defaultValue);
    }
    template <class T, class Map, class Default>
    static std::vector<T> getList(const Json& data, std::string_view path, Map mapFn, Default defaultValue) {
        const boost::json::array* found = getJArray(data, path);
        if (!found) return defaultValue();
        std::vector<T> list;
        list.reserve(found->size());
        for (const Json& each : *found) list.push_back(mapFn(each));
        return list;
    }

private:
    static const Json* at(const Json& data, std::string_view path);
    static const Json* object(const Json& data, std::string_view path);
};

}  // namespace Kelmar::inline Serialization
