#pragma once

#include "rules/tower/game_record.h"
#include "rules/tower/tower_level_info.h"

namespace Kelmar::inline Hoardkeep {

// The elevator of one world and the warehouse at its foot, with all the money that is on its way there.
struct ElevatorRecord : GameRecord {
    using GameRecord::GameRecord;
    // The same without transporters on their way: what they carry lies in the warehouse again.
    ElevatorRecord atRest() const;

    int elevatorCurrentFloor = 0;  // where the cage last arrived; 0 is the warehouse
    BigInt elevatorCurrentMoney;
    BigInt warehouseCurrentMoney;

    // Not saved
    BigInt warehouseMoneyHold;          // the part of it that transporters are about to take
    BigInt warehouseMoneyTransporting;  // on its way to the bank
};
BOOST_DESCRIBE_STRUCT(ElevatorRecord, (GameRecord), (elevatorCurrentFloor, elevatorCurrentMoney, warehouseCurrentMoney))

struct ElevatorLevelInfo : BaseUpgradeLevelInfoRow {
    BigInt load;              // that the cage holds
    BigInt loadingSpeed;      // money a second
    float movementSpeed = 0;  // floors a second
};
BOOST_DESCRIBE_STRUCT(ElevatorLevelInfo, (BaseUpgradeLevelInfoRow), (load, loadingSpeed, movementSpeed))

class ElevatorLevelInfoManager final : public UpgradeLevelInfoManager<ElevatorLevelInfo, ElevatorLevelInfoManager> {
public:
    bool recalculateExcel() const override { return false; }
};

enum class ElevatorManagerSkillType { walkingSpeed, reduceUpgradeCost, loadingSpeed, loadExpansion };
BOOST_DESCRIBE_ENUM(ElevatorManagerSkillType, walkingSpeed, reduceUpgradeCost, loadingSpeed, loadExpansion)

struct ElevatorManagerInfo : BaseCharacterInfo {
    ElevatorManagerSkillType attribute = ElevatorManagerSkillType::walkingSpeed;
    float value = 1;  // the factor while the skill runs
};
BOOST_DESCRIBE_STRUCT(ElevatorManagerInfo, (BaseCharacterInfo), (attribute, value))

class ElevatorManagerInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const ElevatorManagerInfo>, ElevatorManagerInfoManager> {
public:
    ElevatorManagerInfoManager();
};

}  // namespace Kelmar::inline Hoardkeep
