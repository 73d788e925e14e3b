#pragma once

#include <string>

#include "core/callback.h"
#include "core/type.h"

namespace TorqEngine {
inline namespace datastructure {

// The key of a text in the player's language. Nothing is kept: every read looks the text up again, so a change of
// language shows at once.
struct LocalizationKey {
    std::string key;

    LocalizationKey() = default;
    explicit LocalizationKey(std::string key) : key(std::move(key)) {}

    std::string localized() const;
    // How all keys find their texts. Localisation sets it once its table is there; until then a key is its own text.
    static void setGetFunction(Function<std::string, std::string> fn);
    std::string toString() const { return localized(); }
    bool operator==(const LocalizationKey&) const = default;
    std::int32_t hash() const { return textHash(key); }
};

}  // namespace datastructure

template <>
struct DescribeType<LocalizationKey> {  // files hold the key alone
    static void describe(Type& type);
};

}  // namespace TorqEngine

namespace Kelmar::inline Localization {

using namespace TorqEngine;

// An error whose message is meant for the player.
class LocalizedException : public Error {
public:
    explicit LocalizedException(std::string localizedMessage) : localizationKey(std::move(localizedMessage)) {}
    std::string message() const override { return localizationKey.localized(); }

    LocalizationKey localizationKey;

    static LocalizedException invalidPlatform() { return LocalizedException("Exception_InvalidPlatform"); }
    static LocalizedException invalidOperation() { return LocalizedException("Exception_InvalidOperation"); }
    static LocalizedException notEnoughQuantity() { return LocalizedException("Exception_NotEnoughQuantity"); }
    static LocalizedException networkError() { return LocalizedException("Exception_WebRequest_NetworkError"); }
    static LocalizedException httpError() { return LocalizedException("Exception_WebRequest_HttpError"); }
};

// The same with a text that is in the player's language already.
class BypassLocalizedException : public LocalizedException {
public:
    explicit BypassLocalizedException(std::string localizedMessage)
        : LocalizedException(localizedMessage), localized(std::move(localizedMessage)) {}
    std::string message() const override { return localized; }

    std::string localized;
};

}  // namespace Kelmar::inline Localization
