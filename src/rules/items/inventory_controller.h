#pragma once

#include "core/scheduling/scheduler.h"
#include "events/variable.h"
#include "futures/validation.h"
#include "observable/map/group.h"
#include "observable/map/keyed_set.h"
#include "rules/items/inventory_item.h"
#include "rules/items/reward.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

struct FloorRecord;
struct ProfileData;

// All that the player owns besides money, and everything that can be done with it. The lists and maps follow every
// change at once. An operation is done when it returns, and a failed one says why; most change nothing then.
class InventoryController final : public Object {
public:
    template <class T>
    using ItemMap = Ref<Map<Guid, Ref<const T>>>;
    template <class T>
    using ByAwaken = Ref<Group<Awaken, Ref<const T>>>;

    InventoryController();
    ~InventoryController() override;
    static const Ref<InventoryController>& instance() { return singleton<InventoryController>(); }

    // Characters

    Validation<Ref<const CharacterItem>> addCharacterItem(const std::string& id, CharacterType type);
    // What the level-up of a dragon on a floor costs. Fails for one that has no floor.
    CurrencyCost getDragonUpgradeCost(Guid itemID, int levelInc) const;
    std::vector<BigIntFloat> dragonCostFactors(Guid itemID) const;  // all that makes it cheaper or dearer
    Validation<bool> upgradeDragon(Guid itemID, int levelInc);
    Validation<Ref<CurrencyReward>> getSellCost(Guid itemID) const;
    bool canSellDragons() const;  // not the last one, nor while a new player is led through the first steps
    Validation<Ref<const IReward>> sellCharacter(Guid itemID, float multiplier);
    Validation<bool> invokeCharacterSkill(Guid itemID, float durationMultiplier = 1);
    // Turns copies of one dragon into a single one of the next tier.
    Validation<Ref<const DragonInfo>> awakenDragon(const std::vector<Guid>& dragons);
    static int awakenRequiredTowerCount();  // how many copies a player needs for that
    // Turns dragons into souls of theirs.
    Validation<bool> transformDragons(const std::vector<Guid>& dragons);
    // Only who has no place can take one, be sold, awakened or transformed. `Place::None` frees a character.
    Validation<bool> setPlace(const Guid& characterID, Place place);
    void prestigeDragons(Awaken awaken);  // all dragons of the tier begin at level 1 again
    // Has all lists ask the dragons for their damage anew, when something else than their levels has changed it.
    void refreshDragons();
    std::vector<int> getHighestLevelTowerList(int count) const;  // each level once, the highest first

    // Stacks. Consuming gives the quantity that is left.

    Validation<Ref<const BoostItem>> addBoost(int multiplier, int duration, int amount);
    Validation<int> consumeBoost(int multiplier, int duration, int amount);
    Validation<Ref<const InstantCashItem>> addInstantCash(int duration, int amount);
    Validation<int> consumeInstantCash(int duration, int amount);
    Validation<Ref<const SpecificDragonSoulItem>> addSpecificDragonSoul(int index, int amount);
    Validation<int> consumeSpecificDragonSoul(int index, int amount);
    Validation<Ref<const GeneralDragonSoulItem>> addGeneralDragonSoul(Rarity rarity, int amount);
    Validation<int> consumeGeneralDragonSoul(Rarity rarity, int amount);
    int getGeneralSoulItemCount(Rarity rarity) const;
    int getSpecificSoulItemCount(int dragonIndex) const;
    // The dragon's own souls go first, general ones of its rarity fill up what is missing.
    bool hasEnoughDragonSouls(const DragonSoulCost& cost) const;
    Validation<bool> consumeDragonSouls(const DragonSoulCost& cost);

    Validation<bool> useBoost(int multiplier, int duration);
    Validation<bool> useInstantCash(int duration);
    BigIntFloat calculateInstantCash(int durationInSeconds, CurrencyType type) const;

    // Gives it without a receipt.
    static Validation<bool> dispatchReward(const IReward& reward) { return reward.give(); }
    static Validation<bool> dispatchReward(const std::string& reward);

    void saveInventoryDataToLocal(ProfileData& profile) const;
    void loadInventoryDataFromLocal(const ProfileData& profile);
    void resetInventoryData();

private:
    const Ref<KeyedSet<Guid, Ref<const InventoryItem>>> itemSet_;
    const Ref<Variable<CurrencyType>> currencyDisplayVar_;

public:
    // What is there. A tier without anybody has an empty sequence.

    const ItemMap<InventoryItem> itemMap;
    const ItemMap<CharacterItem> characterMap;
    const ItemMap<DragonItem> dragonMap;
    const ItemMap<DragonItem> availableDragonMap;  // those without a place
    const ByAwaken<DragonItem> dragonAwakenGroup;
    const Ref<Group<std::string, Ref<const DragonItem>>> dragonIdGroup;  // all copies of one dragon
    const ByAwaken<DragonItem> dragonAwakenMaxLevelMap;                  // the one with the highest level
    const Ref<Group<Awaken, int>> dragonAwakenCountGroup;
    const Ref<Map<Guid, Ref<const FloorRecord>>> dragonFloorMap;  // the floor on which a dragon stands
    const ItemMap<BankManagerItem> bankManagerMap;
    const ByAwaken<BankManagerItem> bankManagerAwakenGroup;
    const ByAwaken<BankManagerItem> availableBankManagerAwakenGroup;
    const ItemMap<ElevatorManagerItem> elevatorManagerMap;
    const ByAwaken<ElevatorManagerItem> elevatorManagerAwakenGroup;
    const ByAwaken<ElevatorManagerItem> availableElevatorManagerAwakenGroup;
    const Ref<Map<IntPair, Ref<const BoostItem>>> boostItemMap;          // by multiplier and seconds
    const Ref<Map<int, Ref<const InstantCashItem>>> instantCashItemMap;  // by seconds
    const ItemMap<DragonSoulItem> dragonSoulItemMap;
    const Ref<Map<int, Ref<const SpecificDragonSoulItem>>> specificDragonSoulItemMap;
    const Ref<Map<Rarity, Ref<const GeneralDragonSoulItem>>> generalDragonSoulItemMap;

    // The soft currency in which the worth of instant cash is shown now.
    const Ref<IVariable<CurrencyType>> currencyDisplayVar;

private:
    template <class T>
    void followPlaces(const T& records);
    void takePlaceInTower(const Guid& characterID);
    void leaveTower(const Guid& characterID);
    void followSkills();
    void showNextCurrency();

    Guid ensureNewID() const;
    template <class T>
    Ref<const T> add(const Ref<T>& item);
    template <class T, class Change>
    Ref<const T> edit(const Guid& itemID, Change change);
    void remove(const std::vector<Guid>& items);
    template <class T, class K, class... Args>
    Validation<Ref<const T>> addToStack(const Ref<Map<K, Ref<const T>>>& stacks, const K& key, int amount,
                                        const Args&... args);
    template <class T, class K>
    Validation<int> consumeOfStack(const Ref<Map<K, Ref<const T>>>& stacks, const K& key, int amount);

    std::uint64_t profileMark_ = 0;                       // keeps new ids apart from those of the loaded profile
    std::vector<Ref<const InventoryItem>> unknownItems_;  // stay in the save for a version that knows them
    EndWatch skills_{[this] { followSkills(); }};
    TaskCancelAction currencyTask_;
    std::vector<Ref<Registration>> registrations_;
};

}  // namespace Kelmar::inline Hoardkeep
