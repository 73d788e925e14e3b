#include "rules/money/instant_cash.h"

#include "core/extensions/string_extension_methods.h"
#include "core/format_text.h"
#include "core/parse.h"
#include "engine/log.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

std::string InstantCashInfo::toString() const {
    return instantCashDurationDisplay + " " + LocalizationInfoManager::instance()->getString("Instant_Cash");
}

Ref<const InstantCashInfo> InstantCashInfoManager::get(const std::string& id) {
    constexpr std::string_view mark = "InstantCash";
    if (id.find(mark) == std::string::npos) {
        engine::Log::warning("Instant Cash ID: " + id + " is not an Instant Cash Item!");
        return {};
    }
    const auto duration = ItemDuration::parse(StringExtensionMethods::replaceFirst(id, mark, ""));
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
