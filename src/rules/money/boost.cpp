/*
 * Reads boosts from ids such as "boost2x30m" and chooses their pictures. The id is the only
 * source: get() and getMultiplier() both cut it up with parts() on each call, and nothing is kept
 * between calls.
 */
#include "rules/money/boost.h"

#include "core/extensions/string_extension_methods.h"
#include "core/pair.h"
#include "core/parse.h"
#include "engine/log.h"
#include "online/synchronized_time.h"
#include "rules/money/instant_cash.h"
#include "rules/texts/localization.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr std::string_view mark = "boost";

// The mark may stand anywhere in the id, not only at its start.
bool isBoost(const std::string& id) { return id.find(mark) != std::string::npos; }

// "2" and "30m" of "boost2x30m".
StringPair parts(const std::string& id) {
    const std::string rest = StringExtensionMethods::replaceFirst(id, mark, "");
    // Without an "x" everything is the multiplier and the duration is empty. The two std::min keep
    // substr() within the text, beyond which it throws.
    const std::size_t middle = std::min(rest.find('x'), rest.size());
    return {rest.substr(0, middle), rest.substr(std::min(middle + 1, rest.size()))};
}

}  // namespace

BoostMultiplierRecord::BoostMultiplierRecord(int multiplier, int duration, BoostType type)
    : boostType(type), multiplier(multiplier), _startTime(SynchronizedTime::now()), duration(duration) {}

std::string BoostInfo::toString() const {
    return std::to_string(boostMultiplier) + "x " + LocalizationInfoManager::instance()->getString("Boost") + " " +
           boostDurationDisplay;
}

// Null for an id without the mark or with an unreadable duration. An unreadable multiplier doesn't
// fail but becomes 0, so callers check both.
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
    // These two types share one picture, whatever their multiplier is.
    return type == BoostType::Permanent || type == BoostType::AdBoost
               ? "item_boost_x50"
               : SpriteResolver::getBoostSpriteName(multiplier, type);
}

std::string BoostInfoManager::getSpriteSuffix(int multiplier) {
    // Tested from the largest down, so 12 takes "boost_x10", and whatever is below 5, even 0,
    // takes "boost_x2".
    return multiplier >= 50 ? "boost_x50" : multiplier >= 10 ? "boost_x10" : multiplier >= 5 ? "boost_x5" : "boost_x2";
}

}  // namespace Kelmar::inline Hoardkeep
