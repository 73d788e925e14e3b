/*
 * Describes the bank of a world: its record, what its levels give, and the managers who can work
 * there. The describe macros list fields by name for code that walks them, so a new field stays
 * unseen there until it is added to its list.
 */
#pragma once

#include "rules/tower/game_record.h"
#include "rules/tower/tower_level_info.h"

namespace Kelmar::inline Hoardkeep {

// Adds no fields of its own; made from a mapID, it starts at level 1.
struct BankRecord : GameRecord {
    using GameRecord::GameRecord;
};
BOOST_DESCRIBE_STRUCT(BankRecord, (GameRecord), ())

struct BankLevelInfo : BaseUpgradeLevelInfoRow {
    int transporter = 0;  // how many carry money
    BigInt loadPerTransporter;
    BigInt loadingSpeed;  // money a second
    float walkingSpeed = 0;
    int distance = 0;  // between the warehouse and the bank
};
BOOST_DESCRIBE_STRUCT(BankLevelInfo, (BaseUpgradeLevelInfoRow),
                      (transporter, loadPerTransporter, loadingSpeed, walkingSpeed, distance))

class BankLevelInfoManager final : public UpgradeLevelInfoManager<BankLevelInfo, BankLevelInfoManager> {
public:
    bool recalculateExcel() const override { return false; }
};

enum class BankManagerSkillType { walkingSpeed, reduceUpgradeCost, loadingSpeed, loadExpansion };
BOOST_DESCRIBE_ENUM(BankManagerSkillType, walkingSpeed, reduceUpgradeCost, loadingSpeed, loadExpansion)

struct BankManagerInfo : BaseCharacterInfo {
    BankManagerSkillType attribute = BankManagerSkillType::walkingSpeed;
    // 1 changes nothing, so it is the neutral start for a row that sets no value.
    float value = 1;  // the factor while the skill runs
};
BOOST_DESCRIBE_STRUCT(BankManagerInfo, (BaseCharacterInfo), (attribute, value))

class BankManagerInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const BankManagerInfo>, BankManagerInfoManager> {
public:
    BankManagerInfoManager();
};

}  // namespace Kelmar::inline Hoardkeep
