/*
 * Turns a key into the player's text through one function shared by the process, and hands the
 * bare key to readers and writers of files.
 */
#include "core/localized_exception.h"

#include "core/process_wide.h"

namespace TorqEngine {
namespace {

ProcessWide<Function<std::string, std::string>> getFunction;

}  // namespace

// An unset function leaves the key itself as the text, so this works before any table is there.
std::string LocalizationKey::localized() const { return *getFunction ? (*getFunction)(key) : key; }
void LocalizationKey::setGetFunction(Function<std::string, std::string> fn) { *getFunction = std::move(fn); }

void DescribeType<LocalizationKey>::describe(Type& type) {
    type.readText = [](void* value, std::string_view text) {
        // Any text is accepted as a key; whether a text exists for it shows first in
        // `localized()`.
        static_cast<LocalizationKey*>(value)->key = text;
        return true;
    };
    type.writeText = [](const void* value) { return static_cast<const LocalizationKey*>(value)->key; };
}

}  // namespace TorqEngine
