#pragma once

#include "rules/items/inventory_item.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

struct FloorRecord;

// What a player can raise the level of: the dragon on a floor, the bank or the elevator. Made for a screen that shows
// one of them; it always answers for the level of this moment, and a purchase goes through the owner of that level.
class UpgradeTarget : public Object {
public:
    // A number as screens show it.
    struct Figure {
        std::string value, gain;
    };

    static Ref<UpgradeTarget> dragon(const FloorRecord& floor);  // fails where nobody stands
    static Ref<UpgradeTarget> bank(const std::string& mapID);
    static Ref<UpgradeTarget> elevator(const std::string& mapID);

    const CharacterType type;  // the bank and the elevator go by their managers
    const CurrencyType currency;

    virtual Ref<const CharacterItem> character() const = 0;  // nobody where the manager is missing
    virtual int level() const = 0;
    virtual int maxLevel() const = 0;

    // The next `levels` levels as far as there are any, and as many as `balance` pays for.
    LevelPrices::Purchase next(int levels) const;
    LevelPrices::Purchase affordable(const BigInt& balance);
    virtual Validation<bool> levelUp(int levels) = 0;
    // What it can do, and how much more `levels` levels later. Each kind has figures of its own in a fixed order.
    virtual std::vector<Figure> figures(int levels) const = 0;

    // Levels that pay out hard currency: the last one reached and the one after it; 0 where there is none.
    virtual int lastPayoutLevel() const = 0;
    virtual int nextPayoutLevel() const = 0;
    virtual int payout(int fromLevel, int toLevel) const = 0;  // of all that a climb reaches

    // Tells the new and the old level of each rise.
    [[nodiscard]] virtual Ref<Registration> onLevelUp(Procedure<int, int> act) const = 0;
    // A skill makes levels cheaper, or ends.
    [[nodiscard]] virtual Ref<Registration> onCostFactor(Procedure<> act) const = 0;

protected:
    UpgradeTarget(CharacterType type, CurrencyType currency) : type(type), currency(currency) {}

private:
    using Factors = std::vector<BigIntFloat>;
    virtual BigInt cost(int levels) const = 0;
    virtual Factors costFactors() const = 0;
    virtual LevelPrices plainPrices() const = 0;

    LevelPrices prices_;  // at these factors
    Factors factors_;
};

}  // namespace Kelmar::inline Hoardkeep
