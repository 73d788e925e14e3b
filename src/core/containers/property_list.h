#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace datastructure {

// Reads properties by their names. What is missing reads as empty or as the default; what cannot be read is logged,
// unless there is a default.
class PropertyReader {
public:
    virtual ~PropertyReader() = default;

    std::string getString(const std::string& key) const;
    std::string getString(const std::string& key, const std::string& defaultValue) const;
    int getInt(const std::string& key) const;
    int getInt(const std::string& key, int defaultValue) const;
    float getFloat(const std::string& key) const;
    float getFloat(const std::string& key, float defaultValue) const;

protected:
    // None when the key is missing. Throws when the properties cannot be read at all.
    virtual const std::string* findProperty(const std::string& key) const = 0;
};

// Lines of the form "key:value", read as a dictionary on first use. Later changes to the lines do not reach it.
class PropertyList : public std::vector<std::string>, public PropertyReader {
public:
    PropertyList() = default;
    explicit PropertyList(std::vector<std::string> properties) : vector(std::move(properties)) {}

    // None when two lines have the same key.
    const OrderedMap<std::string, std::string>* asDictionary() const;
    bool containsKey(const std::string& key) const { return findProperty(key) != nullptr; }

private:
    const std::string* findProperty(const std::string& key) const override;

    mutable std::optional<OrderedMap<std::string, std::string>> propertyDict_;
};

// Properties that are a dictionary from the start.
class PropertyBlock : public OrderedMap<std::string, std::string>, public PropertyReader {
public:
    using OrderedMap::OrderedMap;

private:
    const std::string* findProperty(const std::string& key) const override { return find(key); }
};

}  // namespace datastructure
}  // namespace TorqEngine
