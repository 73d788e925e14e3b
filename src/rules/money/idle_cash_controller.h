#pragma once

#include "observable/map/mutable_map.h"
#include "rules/money/big_int_float.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {

// What the worlds earn while nobody plays them: a tenth of what their slowest part could do, be it the floors, the
// elevator or the bank. Rates are money a second. They follow every change of levels, dragons and buffs while a tower
// is shown, and turn into money when the player comes back.
class IdleCashController final : public Object {
public:
    IdleCashController();
    static const Ref<IdleCashController>& instance() { return singleton<IdleCashController>(); }

    void initialize();  // follows the game from now on
    void clear();       // stands still until the next `initialize`
    void terminate();   // forgets everything, for another player

    // The worth of a world and its parts, with the treehouse but without boosts.
    BigIntFloat getFloorIdleCashRate(const std::string& mapID, int row);
    BigIntFloat getFloorTotalIdleCashRate(const std::string& mapID) const;
    BigIntFloat getBankIdleCashRate(const std::string& mapID) const;
    BigIntFloat getElevatorIdleCashRate(const std::string& mapID) const;
    BigIntFloat getMultipliedWorldIdleCashRate(const std::string& mapID) const;
    // With the boosts of this moment.
    static BigIntFloat applyBoostToIdleCashRate(const BigIntFloat& rate);
    BigIntFloat getBoostedAllWorldIdleCashRate(CurrencyType currency) const;
    BigIntFloat getBoostedAllWorldIdleCashRate(const std::string& mapID) const;  // of the world's currency

    // Adds what the world has earned since the last time to its record, each stretch with the boosts that ran in it.
    void updateSavedIdleCash(const std::string& mapID);
    void updateIdleWorlds();  // all but the one on screen

private:
    template <class K>
    using Rates = Ref<MutableMap<K, BigIntFloat>>;

    void updateFloor(const std::string& mapID, int row);
    void updateBank(const std::string& mapID);
    void updateElevator(const std::string& mapID);
    void updateAllMultiplier();

    const Rates<StringIntPair> floors_ = make<MutableMap<StringIntPair, BigIntFloat>>();
    const Rates<std::string> banks_ = make<MutableMap<std::string, BigIntFloat>>();
    const Rates<std::string> elevators_ = make<MutableMap<std::string, BigIntFloat>>();
    const Rates<CurrencyType> multipliers_ = make<MutableMap<CurrencyType, BigIntFloat>>();
    RegistrationGroup regs_;

public:
    const Ref<Map<StringIntPair, BigIntFloat>> idleCashOfEachFloor = floors_;
    const Ref<Map<std::string, BigIntFloat>> idleCashOfEachBank = banks_;
    const Ref<Map<std::string, BigIntFloat>> idleCashOfEachElevator = elevators_;
    const Ref<Map<CurrencyType, BigIntFloat>> totalMultiplierMap = multipliers_;  // by the treehouse
    const Ref<Map<std::string, BigIntFloat>> idleCashOfAllFloor;                  // of a world together
    const Ref<Map<std::string, BigIntFloat>> idleCashOfEachWorld;                 // the smallest of the three
    const Ref<Map<CurrencyType, BigIntFloat>> sumOfIdleCash;
    const Ref<Map<CurrencyType, BigIntFloat>> totalMultipliedIdleCash;
};

}  // namespace Kelmar::inline Hoardkeep
