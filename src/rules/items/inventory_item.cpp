/*
 * Works out what owned dragons and managers can do from their table rows, levels and buffs, and
 * turns inventory items into save JSON and back. Saving starts at `saveRules`, whose hooks
 * `readSaved` and `writeSaved` take over for moments and item references and leave other values to
 * the ordinary JSON code. Both rely on `classOf` to find an item's concrete class. Its own fields
 * are then handled under the same kind of rules, so a moment inside an item meets the hooks again.
 * An item that can't be decoded becomes an `UnreadableItem`, whose stored text is written back
 * unchanged.
 */
#include "rules/items/inventory_item.h"

#include <boost/json/serialize.hpp>

#include "core/extensions/enum_extension.h"
#include "core/format_text.h"
#include "engine/log.h"
#include "host/json_util.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/texts/localization_resolver.h"
#include "rules/tower/adjusted_level_info.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// Copies the whole item, unsaved fields included, then works out `skillState` again by the clock,
// since the one in the source may be out of date.
template <class T>
Ref<T> copyOfCharacter(const T& character) {
    const auto copy = std::make_shared<T>(character);
    copy->updateSkillState();
    return copy;
}

float talentBuff(DragonTalentType type, const DragonItem& dragon) {
    return GalleryController::instance()->getTalentBuff(type, dragon.dragonInfo()->dragonIndex);
}

// `inc` is added to the current level before the lookup, so 0 asks about the dragon as it is and 1
// about its next level.
Ref<const AdjustedDragonLevelInfo> levelInfo(const DragonItem& dragon, int inc) {
    const auto info = dragon.dragonInfo();
    return AdjustedDragonLevelInfo::get(info->awaken, static_cast<Rarity>(info->rarity), dragon.level + inc);
}

}  // namespace

float CharacterItem::getSkillDuration() const { return static_cast<float>(info()->skillDuration); }
float CharacterItem::getCooldownDuration() const { return static_cast<float>(info()->skillCooldown); }

// Activity is asked first, so a running skill counts as activated whatever the cooldown says.
SkillState CharacterItem::skillStateNow() const {
    return isActive() ? SkillState::activated : isCooldown() ? SkillState::cooldown : SkillState::ready;
}

Ref<const BaseCharacterInfo> characterInfo(CharacterType type, const std::string& id) {
    // Looks before it gets, so that an unknown id fails with a message that names the kind of
    // character.
    const auto find = [&id](const auto& table, const char* missing) -> Ref<const BaseCharacterInfo> {
        if (table->containsKey(id)) return table->get(id);
        throw KeyNotFoundError(missing + id);
    };
    switch (type) {
        case CharacterType::Dragon:
            return find(DragonInfoManager::instance(), "Invalid DragonID: ");
        case CharacterType::BankManager:
            return find(BankManagerInfoManager::instance(), "Invalid BankManagerID: ");
        case CharacterType::ElevatorManager:
            return find(ElevatorManagerInfoManager::instance(), "Invalid ElevatorManagerID: ");
    }
    throw ArgumentError("Invalid Character type");
}

Ref<InventoryItem> DragonItem::clone() const {
    const auto copy = copyOfCharacter(*this);
    // The sort key came along with the copy. The copy may be given another level, so it has to
    // work out its own.
    copy->dpsSortKey_.reset();
    return copy;
}

Ref<const DragonInfo> DragonItem::dragonInfo() const { return DragonInfoManager::instance()->get(id); }
std::string DragonItem::skillSprite() const { return "icon_" + toText(dragonInfo()->skillType); }

float DragonItem::getSkillDuration() const {
    return CharacterItem::getSkillDuration() * talentBuff(DragonTalentType::SkillExtension, *this);
}

float DragonItem::getCooldownDuration() const {
    // The buff is a factor, not a number of seconds: 0.8 turns a cooldown of 100 seconds into 80.
    return CharacterItem::getCooldownDuration() *
           TreehouseController::instance()->getTreehouseRoomBuff(TreehouseType::dragonCooldownReduction);
}

BigIntFloat DragonItem::getTotalDamage(int inc) const {
    return BigIntFloat(dragonInfo()->attackDamage) * levelInfo(*this, inc)->damageMultiplier *
           BigIntFloat(talentBuff(DragonTalentType::DamageMultiplier, *this));
}

// Divides by what the tower takes for attacks a second. Both agree at 1, which every dragon has.
BigIntFloat DragonItem::getDps(int inc) const {
    const float speed = dragonInfo()->attackSpeed;
    const BigIntFloat damage = getTotalDamage(inc);
    // A speed of zero or less leaves the damage undivided, which keeps zero out of the divisor.
    return speed > 0 ? damage / BigIntFloat(speed) : damage;
}

BigIntFloat DragonItem::getRewardMultiplier(int inc) const {
    return levelInfo(*this, inc)->rewardMultiplier * BigIntFloat(talentBuff(DragonTalentType::MoneyMultiplier, *this));
}

int DragonItem::getPayout(int fromLevel, int toLevel) const {
    const auto row = dragonInfo();
    int sum = 0;
    for (const auto& milestone : AdjustedDragonLevelInfo::getAllPayoutInfoWithinRange(
             row->awaken, static_cast<Rarity>(row->rarity), fromLevel, toLevel)) {
        // Counts the earlier prestiges that had already reached this milestone. With
        // `rewardedLevels` of 30, 50 and 20, a milestone at level 30 counts 2.
        const auto before = std::count_if(rewardedLevels.begin(), rewardedLevels.end(),
                                          [&](int reached) { return reached >= milestone->level; });
        // A negative exponent halves once for each of them: 10 gems with a count of 2 become 2.5.
        const double payout = std::ldexp(milestone->hardCurrencyPayout, -static_cast<int>(before));
        // Each milestone is rounded on its own. In the default rounding mode a tie goes to the
        // even number, so 2.5 pays 2. The floor of 1 keeps old milestones worth something: 1 gem
        // with a count of 3 is 0.125, rounds to 0 and still pays 1.
        sum += std::max(1, static_cast<int>(std::nearbyint(payout)));
    }
    return sum;
}

// Worked out once and kept, so the comparisons of one sort agree even if a buff changes in
// between. A level changed after the first call isn't noticed. The reference points into this item
// and must not outlive it.
const BigIntFloat& DragonItem::dpsSortKey() const {
    if (!dpsSortKey_) dpsSortKey_ = getDps();
    return *dpsSortKey_;
}

Ref<InventoryItem> BankManagerItem::clone() const { return copyOfCharacter(*this); }
Ref<const BankManagerInfo> BankManagerItem::bankManagerInfo() const {
    return BankManagerInfoManager::instance()->get(id);
}
Ref<const BaseCharacterInfo> BankManagerItem::info() const { return bankManagerInfo(); }
std::string BankManagerItem::skillSprite() const { return "icon_" + toText(bankManagerInfo()->attribute); }

Ref<InventoryItem> ElevatorManagerItem::clone() const { return copyOfCharacter(*this); }
Ref<const ElevatorManagerInfo> ElevatorManagerItem::elevatorManagerInfo() const {
    return ElevatorManagerInfoManager::instance()->get(id);
}
Ref<const BaseCharacterInfo> ElevatorManagerItem::info() const { return elevatorManagerInfo(); }
std::string ElevatorManagerItem::skillSprite() const { return "icon_" + toText(elevatorManagerInfo()->attribute); }

Ref<const DragonInfo> dragonOfSouls(int dragonIndex) {
    Ref<const DragonInfo> info;
    // Souls name a dragon by index alone, so the row at `Awaken0` stands for it.
    if (DragonInfoManager::instance()->tryGetValue(dragonIndex, Awaken::Awaken0, info)) return info;
    throw KeyNotFoundError("Invalid DragonSoulID: " + toText(dragonIndex));
}

std::string DragonSoulCost::toString() const {
    return formatText("{0} x{1}", LocalizationResolver::localizeDragonSoul(SoulType::Specific, dragonIndex), amount);
}

namespace {

// The class of an item, for saving it and reading it back.
struct ItemClass {
    template <class T>
    static ItemClass of() {
        // A lambda without captures converts to the plain function pointer in `make`. The item it
        // creates has default values, to be filled from JSON afterwards.
        return {typeOf<T>(), [] { return Ref<InventoryItem>(std::make_shared<T>()); }};
    }

    const Type& type;
    Ref<InventoryItem> (*make)();
};

// Calls `soulType` in the DragonSoul case alone. Other items therefore need no such member when
// read, and `writeSaved` can pass a lambda that dereferences a pointer which is null for them.
ItemClass classOf(InventoryItemType type, const std::function<SoulType()>& soulType) {
    switch (type) {
        case InventoryItemType::Dragon:
            return ItemClass::of<DragonItem>();
        case InventoryItemType::BankManager:
            return ItemClass::of<BankManagerItem>();
        case InventoryItemType::ElevatorManager:
            return ItemClass::of<ElevatorManagerItem>();
        case InventoryItemType::Boost:
            return ItemClass::of<BoostItem>();
        case InventoryItemType::InstantCash:
            return ItemClass::of<InstantCashItem>();
        case InventoryItemType::DragonSoul:
            switch (const SoulType soul = soulType()) {
                case SoulType::General:
                    return ItemClass::of<GeneralDragonSoulItem>();
                case SoulType::Specific:
                    return ItemClass::of<SpecificDragonSoulItem>();
                default:
                    throw ArgumentError("Unknown SoulType: " + toText(soul));
            }
    }
    throw ArgumentError("Unknown ItemType: " + toText(type));
}

using Stored = Ref<const InventoryItem>;

Stored itemOf(const boost::json::value& from) {
    // The unnamed parameter is there to deduce E; its value isn't used.
    const auto kind = [&from]<class E>(const char* member, E) {
        return EnumExtension::parseAsEnum<E>(JsonUtil::getString(from, member, ""), true);
    };
    const ItemClass itemClass =
        classOf(kind("type", InventoryItemType{}), [&] { return kind("soulType", SoulType{}); });
    const auto item = itemClass.make();
    // `readJson` gets an untyped pointer that has to match the type beside it, so the cast takes
    // the address of the most derived object, not of its `InventoryItem` base.
    readJson(itemClass.type, dynamic_cast<void*>(item.get()), from, saveRules());
    // The skill state isn't saved. It follows from the times just read, so this has to come after
    // them.
    if (const auto character = as<CharacterItem>(item)) character->updateSkillState();
    return item;
}

// The result tells whether the value was dealt with here. False leaves it to the ordinary reading.
bool readSaved(const Type& type, void* target, const boost::json::value& from) {
    if (*type.info == typeid(Moment)) {
        DateTime saved;
        readJson(saved, from, JsonUtil::rules());
        static_cast<Moment*>(target)->load(saved);
        return true;
    }
    if (*type.info != typeid(Stored)) return false;
    Stored& item = *static_cast<Stored*>(target);
    // The assignment happens after `itemOf` has returned, so a failure halfway leaves no half-read
    // item in the target.
    if (engine::guarded(nullptr, [&] { item = itemOf(from); })) return true;
    const auto unreadable = std::make_shared<UnreadableItem>(boost::json::serialize(from));
    // A floor may name it.
    const auto* members = from.if_object();
    if (const auto* id = members ? members->if_contains("itemID") : nullptr; id && id->is_string())
        unreadable->itemID = Guid::parse(std::string_view(id->get_string())).value_or(Guid());
    item = unreadable;
    return true;
}

bool writeSaved(const Type& type, const void* value, std::string& out, const ClockSetting& clock) {
    if (*type.info == typeid(Moment)) {
        out += writeJson(static_cast<const Moment*>(value)->saved(clock), JsonUtil::rules());
        return true;
    }
    if (*type.info != typeid(Stored)) return false;
    const Stored& item = *static_cast<const Stored*>(value);
    // Has to come before `classOf`, which throws for the type -1 that these items report.
    if (const auto unreadable = as<const UnreadableItem>(item)) {
        out += unreadable->json;
        return true;
    }
    const auto soul = as<const DragonSoulItem>(item);
    out += "{\"type\":\"" + toText(item->type()) + "\",";
    if (soul) out += "\"soulType\":\"" + toText(soul->soulType()) + "\",";
    const ItemClass itemClass = classOf(item->type(), [&] { return soul->soulType(); });
    // Remembers where the item's own object will start. Once the brace there is erased,
    // `{"type":"Boost",{...}` becomes the single object `{"type":"Boost",...}`, closed by the
    // item's own last brace.
    const std::size_t members = out.size();
    writeJson(itemClass.type, dynamic_cast<const void*>(item.get()), saveRules(clock), out);
    out.erase(members, 1);  // its own brace
    return true;
}

}  // namespace

JsonRules saveRules(const ClockSetting& clock) {
    JsonRules rules = JsonUtil::rules();
    // "type" and "soulType" are written in front of the fields but are no described members of the
    // item classes, so reading has to pass over them.
    rules.skipUnknownNames = true;
    rules.read = readSaved;
    // The clock is captured by value, since the rules may outlive the setting that was passed in.
    // The reading hook needs none.
    rules.write = [clock](const Type& type, const void* value, std::string& out) {
        return writeSaved(type, value, out, clock);
    };
    return rules;
}

}  // namespace Kelmar::inline Hoardkeep
