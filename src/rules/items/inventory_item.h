#pragma once

#include "core/guid.h"
#include "core/json.h"
#include "core/pair.h"
#include "rules/items/dragon_info.h"
#include "rules/money/big_int_float.h"
#include "rules/money/cost_handler.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct BankManagerInfo;
struct ElevatorManagerInfo;

enum class InventoryItemType { Dragon, BankManager, ElevatorManager, Boost, InstantCash, DragonSoul };
BOOST_DESCRIBE_ENUM(InventoryItemType, Dragon, BankManager, ElevatorManager, Boost, InstantCash, DragonSoul)
constexpr bool savedByName(InventoryItemType) { return true; }

// The items that work in the tower, by the same numbers.
enum class CharacterType { Dragon, BankManager, ElevatorManager };
BOOST_DESCRIBE_ENUM(CharacterType, Dragon, BankManager, ElevatorManager)
constexpr bool savedByName(CharacterType) { return true; }

enum class SkillState { ready, activated, cooldown };
BOOST_DESCRIBE_ENUM(SkillState, ready, activated, cooldown)

// Where a character is at work: in one place at a time.
enum class Place { None, Tower, Region };
BOOST_DESCRIBE_ENUM(Place, None, Tower, Region)

// General souls serve every dragon of one rarity, specific ones a single dragon.
enum class SoulType { General, Specific };
BOOST_DESCRIBE_ENUM(SoulType, General, Specific)
constexpr bool savedByName(SoulType) { return true; }

// Something that the player owns, besides money. The inventory never edits a stored item: it stores an edited copy
// under the same id, so whoever holds an item sees it as it was.
struct InventoryItem {
    explicit InventoryItem(Guid itemID = {}) : itemID(itemID) {}
    virtual ~InventoryItem() = default;
    virtual InventoryItemType type() const = 0;
    virtual Ref<InventoryItem> clone() const = 0;  // whole: it shares nothing that can change

    Guid itemID;
};
BOOST_DESCRIBE_STRUCT(InventoryItem, (), (itemID))

// A dragon or a manager: somebody with a skill that runs for a while and then has to cool down.
struct CharacterItem : InventoryItem, ICooldownTimed {
    explicit CharacterItem(Guid itemID = {}, std::string id = {}) : InventoryItem(itemID), id(std::move(id)) {}
    CharacterType characterType() const { return static_cast<CharacterType>(type()); }
    virtual Ref<const BaseCharacterInfo> info() const = 0;
    virtual std::string skillSprite() const = 0;
    virtual float getSkillDuration() const;  // both in seconds, as they are for a skill that starts now
    virtual float getCooldownDuration() const;

    DateTime startTime() const override { return lastSkillInvokedTime; }
    DateTime expiryTime() const override { return lastSkillInvokedTime + skillDuration; }
    DateTime cooldownEndTime() const override { return expiryTime() + cooldownDuration; }
    SkillState skillStateNow() const;  // by the clock
    void updateSkillState() { skillState = skillStateNow(); }

    std::string id;                                    // of the row in the table of its kind
    Moment lastSkillInvokedTime{DateTime::maximum()};  // never
    TimeSpan skillDuration, cooldownDuration;          // of the last use
    int order = 0;                                     // how many of its kind came before it

    // Not saved
    Place place = Place::None;
    SkillState skillState = SkillState::ready;
};
BOOST_DESCRIBE_STRUCT(CharacterItem, (InventoryItem),
                      (id, lastSkillInvokedTime, skillDuration, cooldownDuration, order))

// The row of somebody, whether the player owns one or not. Fails for somebody who doesn't exist.
Ref<const BaseCharacterInfo> characterInfo(CharacterType type, const std::string& id);

struct DragonItem final : CharacterItem {
    explicit DragonItem(Guid itemID = {}, std::string id = {}) : CharacterItem(itemID, std::move(id)) {}
    InventoryItemType type() const override { return InventoryItemType::Dragon; }
    Ref<InventoryItem> clone() const override;
    Ref<const DragonInfo> dragonInfo() const;
    Ref<const BaseCharacterInfo> info() const override { return dragonInfo(); }
    std::string skillSprite() const override;
    float getSkillDuration() const override;
    float getCooldownDuration() const override;

    // What it can do `inc` levels from now.
    BigIntFloat getTotalDamage(int inc = 0) const;  // of one hit
    BigIntFloat getDps(int inc = 0) const;
    BigIntFloat getRewardMultiplier(int inc = 0) const;
    // The gems for the milestones of a climb: half as many for each prestige before which it had come as far already.
    int getPayout(int fromLevel, int toLevel) const;
    // The damage per second as it was when somebody first asked this copy. Lists are sorted by it.
    const BigIntFloat& dpsSortKey() const;

    int level = 1;
    std::vector<int> rewardedLevels;  // its level at each prestige, the oldest first

private:
    mutable std::optional<BigIntFloat> dpsSortKey_;
};
BOOST_DESCRIBE_STRUCT(DragonItem, (CharacterItem), (level, rewardedLevels))

struct BankManagerItem final : CharacterItem {
    explicit BankManagerItem(Guid itemID = {}, std::string id = {}) : CharacterItem(itemID, std::move(id)) {}
    InventoryItemType type() const override { return InventoryItemType::BankManager; }
    Ref<InventoryItem> clone() const override;
    Ref<const BankManagerInfo> bankManagerInfo() const;
    Ref<const BaseCharacterInfo> info() const override;
    std::string skillSprite() const override;
};
BOOST_DESCRIBE_STRUCT(BankManagerItem, (CharacterItem), ())

struct ElevatorManagerItem final : CharacterItem {
    explicit ElevatorManagerItem(Guid itemID = {}, std::string id = {}) : CharacterItem(itemID, std::move(id)) {}
    InventoryItemType type() const override { return InventoryItemType::ElevatorManager; }
    Ref<InventoryItem> clone() const override;
    Ref<const ElevatorManagerInfo> elevatorManagerInfo() const;
    Ref<const BaseCharacterInfo> info() const override;
    std::string skillSprite() const override;
};
BOOST_DESCRIBE_STRUCT(ElevatorManagerItem, (CharacterItem), ())

// Things of which only the number counts. The inventory holds one stack of each.
struct StackableItem : InventoryItem {
    explicit StackableItem(Guid itemID = {}, int amount = 0) : InventoryItem(itemID), quantity(amount) {}
    virtual IntPair kind() const = 0;  // tells it from others of its class

    int quantity;
};
BOOST_DESCRIBE_STRUCT(StackableItem, (InventoryItem), (quantity))

struct BoostItem final : StackableItem {
    explicit BoostItem(Guid itemID = {}, int multiplier = 0, int duration = 0, int amount = 0)
        : StackableItem(itemID, amount), key{multiplier, duration} {}
    InventoryItemType type() const override { return InventoryItemType::Boost; }
    Ref<InventoryItem> clone() const override { return std::make_shared<BoostItem>(*this); }
    IntPair kind() const override { return key; }
    int multiplier() const { return key.value1; }
    int duration() const { return key.value2; }  // seconds

    IntPair key;
};
BOOST_DESCRIBE_STRUCT(BoostItem, (StackableItem), (key))

struct InstantCashItem final : StackableItem {
    explicit InstantCashItem(Guid itemID = {}, int duration = 0, int amount = 0)
        : StackableItem(itemID, amount), duration(duration) {}
    InventoryItemType type() const override { return InventoryItemType::InstantCash; }
    Ref<InventoryItem> clone() const override { return std::make_shared<InstantCashItem>(*this); }
    IntPair kind() const override { return {duration, 0}; }

    int duration;  // the seconds of idle income that one of them pays
};
BOOST_DESCRIBE_STRUCT(InstantCashItem, (StackableItem), (duration))

// The dragon that souls with this index are of. Fails for one that doesn't exist.
Ref<const DragonInfo> dragonOfSouls(int dragonIndex);

struct DragonSoulItem : StackableItem {
    using StackableItem::StackableItem;
    InventoryItemType type() const override { return InventoryItemType::DragonSoul; }
    virtual SoulType soulType() const = 0;
    virtual Rarity rarity() const = 0;
};

struct SpecificDragonSoulItem final : DragonSoulItem {
    explicit SpecificDragonSoulItem(Guid itemID = {}, int index = 0, int amount = 0)
        : DragonSoulItem(itemID, amount), index(index) {}
    Ref<InventoryItem> clone() const override { return std::make_shared<SpecificDragonSoulItem>(*this); }
    IntPair kind() const override { return {index, 0}; }
    SoulType soulType() const override { return SoulType::Specific; }
    Rarity rarity() const override { return static_cast<Rarity>(info()->rarity); }
    Ref<const DragonInfo> info() const { return dragonOfSouls(index); }

    int index;  // the dragon's `dragonIndex`
};
BOOST_DESCRIBE_STRUCT(SpecificDragonSoulItem, (StackableItem), (index))

struct GeneralDragonSoulItem final : DragonSoulItem {
    explicit GeneralDragonSoulItem(Guid itemID = {}, Rarity rarity = Rarity::rarity1, int amount = 0)
        : DragonSoulItem(itemID, amount), _rarity(rarity) {}
    Ref<InventoryItem> clone() const override { return std::make_shared<GeneralDragonSoulItem>(*this); }
    IntPair kind() const override { return {static_cast<int>(_rarity), 0}; }
    SoulType soulType() const override { return SoulType::General; }
    Rarity rarity() const override { return _rarity; }

    Rarity _rarity;  // named as it is saved
};
BOOST_DESCRIBE_STRUCT(GeneralDragonSoulItem, (StackableItem), (_rarity))

// Souls of one dragon. General ones of its rarity fill up what is missing.
struct DragonSoulCost final : ICost {
    DragonSoulCost(int dragonIndex, int amount) : dragonIndex(dragonIndex), amount(amount) {}
    CostType type() const override { return CostType::DragonSoul; }
    Ref<const DragonInfo> info() const { return dragonOfSouls(dragonIndex); }
    std::string spriteName() const { return info()->iconName; }
    Rarity rarity() const { return static_cast<Rarity>(info()->rarity); }
    std::string toString() const override;

    int dragonIndex;  // -1: not yet said whose
    int amount;
};

// What this version of the game can't read. It stays in the save, word for word, for a version that can.
struct UnreadableItem final : InventoryItem {
    explicit UnreadableItem(std::string json) : json(std::move(json)) {}
    InventoryItemType type() const override { return static_cast<InventoryItemType>(-1); }
    Ref<InventoryItem> clone() const override { return std::make_shared<UnreadableItem>(*this); }

    std::string json;
};

// The rules of save files: those of `JsonUtil`, every `Moment` as its date by `clock`, and every
// `Ref<const InventoryItem>` as what it is, told by its "type".
JsonRules saveRules(const ClockSetting& clock = SynchronizedTime::setting());

}  // namespace Kelmar::inline Hoardkeep
