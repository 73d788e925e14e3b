#pragma once

#include "core/localized_exception.h"
#include "events/variable.h"
#include "futures/future.h"
#include "observable/map/group.h"
#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "rules/flow/tutorial_id.h"
#include "rules/money/cost_handler.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/floor_record.h"

namespace Kelmar::inline Hoardkeep {

struct CurrencyReward;
struct ProfileData;

// The player's money and worlds. Nobody else writes them: each operation stores edited copies of the records, and
// screens and actors follow the maps. An operation that fails says why and has changed nothing.
class UserProfileController final : public Object {
public:
    template <class K, class T>
    using Records = Ref<Map<K, Ref<const T>>>;
    using FloorsByWorld = Ref<Group<std::string, Ref<const FloorRecord>>>;

    UserProfileController();
    static const Ref<UserProfileController>& instance() { return singleton<UserProfileController>(); }

    // Balances

    Validation<bool> addMoney(CurrencyType type, const BigInt& amount);
    Validation<bool> addMoney(const CurrencyReward& reward);
    Validation<bool> reduceMoney(CurrencyType type, const BigInt& amount);
    void returnMoney(CurrencyType type, const BigInt& amount);  // that was paid for something which wasn't to be had
    static BypassLocalizedException notEnoughMoney(CurrencyType type);
    void earnMoney(CurrencyType type, const BigInt& amount);  // what the tower brings in, times all boosts
    Event<CurrencyType, BigInt>& onEarnMoney() { return onEarnMoney_; }  // with the boosts, just before it is added

    // The road of money through a tower: from the eggs to the floor's pile, into the cage, the warehouse, a
    // transporter's bag and to the bank, where alone it becomes the player's

    void floorGenerateMoney(const std::string& mapID, int floor, const BigInt& amount);
    void elevatorArriveFloor(const std::string& mapID, int floor);
    void elevatorStartLoadingFloorMoney(const std::string& mapID, int floor);
    void elevatorLoadedFloorMoney(const std::string& mapID, int floor, const BigInt& amount);
    void elevatorOffloadedMoney(const std::string& mapID, const BigInt& amount);
    void transporterStartLoadMoney(const std::string& mapID, const BigInt& amount);  // reserves it
    void transporterEndLoadMoney(const std::string& mapID, const BigInt& amount);
    void transportedOffLoadedMoney(const std::string& mapID, const BigInt& amount);
    // The tower is left with everybody in it: what transporters carry lies in the warehouse again, nothing is reserved
    // or being loaded.
    void returnTransportedMoney(const std::string& mapID);

    // Who works where; the empty id leaves the place free. Fails for somebody who works elsewhere

    Validation<bool> setDragon(const std::string& mapID, int floor, Guid dragon);
    Validation<bool> setBankManager(const std::string& mapID, Guid manager);
    Validation<bool> setElevatorManager(const std::string& mapID, Guid manager);

    // Levels. A cost fails for levels that don't exist. Milestones on the way pay gems

    BigInt getBankLevelUpCost(const std::string& mapID, int levelInc) const;
    Validation<bool> levelUpBank(const std::string& mapID, int levelInc);
    BigInt getElevatorLevelUpCost(const std::string& mapID, int levelInc) const;
    Validation<bool> levelUpElevator(const std::string& mapID, int levelInc);

    // Worlds

    void setMapID(const std::string& mapID) { mapIDVar_->setValue(mapID); }
    const std::string& mapID() const { return mapIDVar_->getValue(); }  // of the world on screen
    Validation<bool> unlockWorld(const std::string& mapID);

    // Floors: a blocked one is cleared of its rocks, which takes time, then it can be bought

    const Ref<const FloorRecord>& getFloorRecord(const std::string& mapID, int floor) const;
    int getTotalUnlockedFloor() const;  // in all worlds
    bool isFloorUnlockable(const std::string& mapID, int row) const;
    Validation<bool> startUnblockFloor(const std::string& mapID, int floor);
    Validation<bool> skipUnblockWithCurrency(const std::string& mapID, int floor);
    Ref<Future<bool>> skipUnblockWithAd(const std::string& mapID, int floor);
    Validation<bool> completeUnblockFloor(const std::string& mapID, int floor);
    Validation<bool> unlockFloorWithSoftCurrency(const std::string& mapID, int floor);
    Validation<bool> unlockFloorWithHardCurrency(const std::string& mapID, int floor);

    // Idle cash, as the worlds' records keep it

    void gainWorldIdleCash(const std::string& mapID, const BigInt& gain);
    void startAccumulateIdleCash(const std::string& mapID);
    void collectIdleCash(const std::string& mapID, float multiplier);
    Ref<Future<bool>> collectAllWorldIdleCashWithAd();  // twice, of all worlds but the one on screen
    Event<>& onCollectCash() { return onCollectCash_; }

    // First steps

    TutorialID tutorialProgress() const { return tutorialProgressVar_->getValue(); }
    void updateTutorialProgress(TutorialID progress) { tutorialProgressVar_->setValue(progress); }
    void fireStartTutorial() { onStartTutorial_.fire(); }
    void fireEndTutorial() { onEndTutorial_.fire(); }
    Event<>& onStartTutorial() { return onStartTutorial_; }
    Event<>& onEndTutorial() { return onEndTutorial_; }

    void saveUserProfileToLocal(ProfileData& profile) const;
    void loadUserProfileFromLocal(const ProfileData& profile);
    void loadMapIDFromLocal(const ProfileData& profile);
    void resetUserProfileData();

private:
    template <class K, class T>
    using RecordSet = Ref<KeyedSet<K, Ref<const T>>>;

    explicit UserProfileController(const ProfileData& profile);

    void countAsSpent(CurrencyType type, const BigInt& amount);
    template <class F>
    void updateFloorRecord(const StringIntPair& key, F change);
    template <class F>
    void updateElevatorRecord(const std::string& mapID, F change);
    template <class Info, class Record>
    Validation<bool> levelUp(const RecordSet<std::string, Record>& records, const std::string& mapID, int levelInc,
                             const BigInt& price);
    void followClearings();
    Validation<bool> checkUnblockSkippable(const std::string& mapID, int floor) const;
    void unblockFloor(const StringIntPair& key);
    Validation<bool> unlockFloor(const StringIntPair& key, const CurrencyCost& price);

    const Ref<MutableMap<CurrencyType, BigInt>> balances_ = make<MutableMap<CurrencyType, BigInt>>();
    const RecordSet<std::string, BankRecord> banks_;
    const RecordSet<std::string, ElevatorRecord> elevators_;
    const RecordSet<StringIntPair, FloorRecord> floors_;
    const RecordSet<std::string, WorldRecord> worlds_;
    const Ref<Variable<std::string>> mapIDVar_ = make<Variable<std::string>>();
    const Ref<Variable<TutorialID>> tutorialProgressVar_ = make<Variable<TutorialID>>();

public:
    const Ref<Map<CurrencyType, BigInt>> currencyMap = balances_;  // holds every currency
    const Records<std::string, BankRecord> bankRecordMap = banks_;
    const Records<std::string, ElevatorRecord> elevatorRecordMap = elevators_;
    const Records<StringIntPair, FloorRecord> floorRecordMap = floors_;
    const Records<std::string, WorldRecord> worldRecordMap = worlds_;
    const FloorsByWorld floorRecordByWorldMap;
    const FloorsByWorld unlockedFloorRecordByWorldMap;
    const Ref<IVariable<std::string>> mapIDVar = mapIDVar_;
    const Ref<IVariable<TutorialID>> tutorialProgressVar = tutorialProgressVar_;

private:
    SmartEvent<CurrencyType, BigInt> onEarnMoney_{this};
    SmartEvent<> onCollectCash_{this}, onStartTutorial_{this}, onEndTutorial_{this};
    EndWatch clearings_{[this] { followClearings(); }};
};

}  // namespace Kelmar::inline Hoardkeep
