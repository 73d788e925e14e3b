#pragma once

#include "rules/tower/game_record.h"

namespace Kelmar::inline Hoardkeep {

enum class BoostType { Permanent, AdBoost, Normal };
BOOST_DESCRIBE_ENUM(BoostType, Permanent, AdBoost, Normal)
constexpr bool savedByName(BoostType) { return true; }

// Income times `multiplier` for a while. Boosts that run side by side add up.
struct BoostMultiplierRecord : ITimed {
    BoostMultiplierRecord() = default;
    BoostMultiplierRecord(int multiplier, int duration, BoostType type);  // from now on
    DateTime startTime() const override { return _startTime; }
    DateTime expiryTime() const override { return _startTime + TimeSpan::fromSeconds(duration); }
    bool isBoostActive(DateTime moment) const { return startTime() <= moment && moment < expiryTime(); }

    BoostType boostType = BoostType::Normal;
    int multiplier = 0;
    DateTime _startTime;  // named as it is saved
    int duration = 0;     // seconds

    // Not saved
    bool active = false;  // counts now; the end is noticed half a second late
    int number = 0;       // tells apart boosts that end together
};
BOOST_DESCRIBE_STRUCT(BoostMultiplierRecord, (), (boostType, multiplier, _startTime, duration))

// A kind of boost, read from an id such as "boost2x30m".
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

}  // namespace Kelmar::inline Hoardkeep
