#include "rules/money/item_id.h"

#include "core/extensions/string_extension_methods.h"
#include "core/format_text.h"
#include "core/pair.h"
#include "core/parse.h"
#include "engine/log.h"
#include "rules/money/boosts.h"
#include "rules/texts/localization.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr std::string_view boostMark = "boost", cashMark = "InstantCash";

bool isBoost(const std::string& id) { return id.find(boostMark) != std::string::npos; }

// "2" and "30m" of "boost2x30m".
StringPair parts(const std::string& id) {
    const std::string rest = StringExtensionMethods::replaceFirst(id, boostMark, "");
    const std::size_t middle = std::min(rest.find('x'), rest.size());
    return {rest.substr(0, middle), rest.substr(std::min(middle + 1, rest.size()))};
}

}  // namespace

std::string BoostInfo::toString() const {
    return std::to_string(boostMultiplier) + "x " + LocalizationInfoManager::instance()->getString("Boost") + " " +
           boostDurationDisplay;
}

Ref<const BoostInfo> BoostInfoManager::get(const std::string& id) {
    if (!isBoost(id)) {
        engine::Log::warning("ID: " + id + " is not a boost item!");
        return {};
    }
    const auto duration = ItemDuration::parse(parts(id).value);
    if (!duration) {
        engine::Log::warning("Boost ID: " + id + " parsing fail!");
        return {};
    }
    return std::make_shared<BoostInfo>(BoostInfo{id, getMultiplier(id), duration->minutes, duration->display});
}

int BoostInfoManager::getMultiplier(const std::string& id) {
    return isBoost(id) ? parseInt(parts(id).key).value_or(0) : 0;
}

std::string BoostInfoManager::getSpriteName(BoostType type, int multiplier) {
    return type == BoostType::Permanent || type == BoostType::AdBoost
               ? "item_boost_x50"
               : SpriteResolver::getBoostSpriteName(multiplier, type);
}

std::string BoostInfoManager::getSpriteSuffix(int multiplier) {
    return multiplier >= 50 ? "boost_x50" : multiplier >= 10 ? "boost_x10" : multiplier >= 5 ? "boost_x5" : "boost_x2";
}

std::string InstantCashInfo::toString() const {
    return instantCashDurationDisplay + " " + LocalizationInfoManager::instance()->getString("Instant_Cash");
}

Ref<const InstantCashInfo> InstantCashInfoManager::get(const std::string& id) {
    if (id.find(cashMark) == std::string::npos) {
        engine::Log::warning("Instant Cash ID: " + id + " is not an Instant Cash Item!");
        return {};
    }
    const auto duration = ItemDuration::parse(StringExtensionMethods::replaceFirst(id, cashMark, ""));
    if (!duration) {
        engine::Log::warning("Instant Cash ID: " + id + " parsing fail!");
        return {};
    }
    return std::make_shared<InstantCashInfo>(InstantCashInfo{id, duration->minutes, duration->display});
}

std::optional<ItemDuration> ItemDuration::parse(std::string text) {
    static constexpr struct {
        char unit;
        int minutes;
        const char* format;
    } units[] = {{'m', 1, "Mm"}, {'h', 60, "Hh"}, {'d', 1440, "Dd"}};
    for (const auto& [unit, minutes, format] : units) {
        if (text.find(unit) == std::string::npos) continue;
        text.erase(text.find_last_not_of(unit) + 1);
        const int number = parseInt(text).value_or(0);
        return ItemDuration{number * minutes,
                            formatText(LocalizationInfoManager::instance()->getTimerFormatString(format), number)};
    }
    return std::nullopt;
}

}  // namespace Kelmar::inline Hoardkeep
