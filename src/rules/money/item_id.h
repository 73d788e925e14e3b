#pragma once

#include <optional>
#include <string>

#include "core/object.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class BoostType;

// Boosts and instant cash by ids that say what they are, such as "boost2x30m" and "InstantCash2h". The game's own
// tables write them as rewards (`RewardDispatcher`) instead.

// A kind of boost.
struct BoostInfo {
    std::string toString() const;  // "2x Boost 30m"

    std::string boostID;
    int boostMultiplier = 0;
    int boostDurationMinutes = 0;
    std::string boostDurationDisplay;
};

struct BoostInfoManager {
    static Ref<const BoostInfo> get(const std::string& id);  // none for a text that is no such id
    static int getMultiplier(const std::string& id);
    static std::string getSpriteName(BoostType type, int multiplier);
    static std::string getSpriteSuffix(int multiplier);
};

// The idle income of some time, paid at once.
struct InstantCashInfo {
    std::string toString() const;  // as lists show it

    std::string instantCashID;
    int instantCashDurationMinutes = 0;
    std::string instantCashDurationDisplay;
};

struct InstantCashInfoManager {
    static Ref<const InstantCashInfo> get(const std::string& id);  // none for a text that is no such id
    static std::string getSpriteName() { return "item_instantCash"; }
};

// How long such an item works: the "30m", "2h" or "1d" at the end of its id.
struct ItemDuration {
    static std::optional<ItemDuration> parse(std::string text);

    int minutes = 0;
    std::string display;
};

}  // namespace Kelmar::inline Hoardkeep
