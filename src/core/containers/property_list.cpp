/*
 * Turns text properties into strings, ints and floats, and builds the dictionary behind a list of
 * "key:value" lines. The typed getters share one template that takes the lookup and the parser as
 * arguments, so kinds of reader need to differ only in findProperty. The dictionary is built at
 * the first lookup and then kept.
 */
#include "core/containers/property_list.h"

#include "core/extensions/string_extension_methods.h"
#include "core/log_util.h"
#include "core/parse.h"

namespace TorqEngine {
inline namespace datastructure {
namespace {

template <class T, class Find, class Parse>
T read(const std::string& key, T defaultValue, bool logged, const Find& find, const Parse& parse) {
    try {
        const std::string* text = find(key);
        // A missing key leaves before the log line, so it is silent even when logged is true.
        if (!text) return defaultValue;
        // Text that does not parse falls through to the same end as an Error thrown by the lookup
        // or the parser.
        if (const std::optional<T> value = parse(*text)) return *value;
    } catch (const Error&) {
    }
    if (logged) LogUtil::logError("property key not found: " + key);
    return defaultValue;
}

std::optional<std::string> asIs(const std::string& text) { return text; }

}  // namespace

std::string PropertyReader::getString(const std::string& key) const {
    return read(
        key, std::string(), true, [this](auto& k) { return findProperty(k); }, asIs);
}
std::string PropertyReader::getString(const std::string& key, const std::string& defaultValue) const {
    return read(
        key, defaultValue, false, [this](auto& k) { return findProperty(k); }, asIs);
}
int PropertyReader::getInt(const std::string& key) const {
    return read(
        key, 0, true, [this](auto& k) { return findProperty(k); }, parseInt);
}
int PropertyReader::getInt(const std::string& key, int defaultValue) const {
    return read(
        key, defaultValue, false, [this](auto& k) { return findProperty(k); }, parseInt);
}
float PropertyReader::getFloat(const std::string& key) const {
    return read(
        key, 0.0f, true, [this](auto& k) { return findProperty(k); }, parseFloat);
}
float PropertyReader::getFloat(const std::string& key, float defaultValue) const {
    return read(
        key, defaultValue, false, [this](auto& k) { return findProperty(k); }, parseFloat);
}

const OrderedMap<std::string, std::string>* PropertyList::asDictionary() const {
    if (propertyDict_) return &*propertyDict_;
    OrderedMap<std::string, std::string> dictionary;
    for (const std::string& line : *this) {
        const std::size_t colon = line.find(':');
        // Lines without a colon are skipped.
        if (colon == std::string::npos) continue;
        const std::string key = line.substr(0, colon);
        if (dictionary.contains(key)) {
            // Nothing is stored in this case, so the next call parses the lines and logs them
            // again.
            LogUtil::logError(StringExtensionMethods::join(*this, "\t"));
            return nullptr;
        }
        // The value ends at a second colon: "hp:10:x" has colons at 2 and 5, so 2 characters are
        // taken, "10". Without a second colon the count is huge and substr stops at the end of the
        // line.
        dictionary.add(key, line.substr(colon + 1, line.find(':', colon + 1) - colon - 1));
    }
    return &propertyDict_.emplace(std::move(dictionary));
}

const std::string* PropertyList::findProperty(const std::string& key) const {
    const auto* dictionary = asDictionary();
    if (!dictionary) throw InvalidOperationError("Two properties have the same key");
    return dictionary->find(key);
}

}  // namespace datastructure
}  // namespace TorqEngine
