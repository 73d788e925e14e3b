/*
 * Checks the game's tables against what the rules of play rely on, and returns a text for each
 * rule that is broken; an empty list means that all hold. brokenTableRules runs the checks of one
 * TableRules, and they share nothing but its list `broken`, so their order only decides the order
 * of the texts. A check judges a table as a whole with expect, row by row with eachRow, or by the
 * members of an enumeration with expectRowFor. An exception thrown over one row becomes a broken
 * rule and the next row follows, while one thrown outside eachRow ends the whole run.
 */
#include "rules/table_rules.h"

#include <cmath>
#include <set>

#include "core/extensions/enum_extension.h"
#include "online/server_controller.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/info_util.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/subscription_info.h"
#include "rules/texts/localization.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/prestige_controller.h"
#include "rules/tower/tower_level_info.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// Checks that want something for each tier walk this list, so a tier that is missing here goes
// unchecked there.
constexpr Awaken tiers[] = {Awaken::Awaken0, Awaken::Awaken1};
// Rarities run from 1 to this number, and the loops below cast them to Rarity where a key needs
// it.
constexpr int rarities = 6;

// `share` may be a pointer to a member or to a method, and the rows may be objects or references
// to them, as std::invoke takes them all. A list without rows adds up to 0 and fails.
template <class Rows, class Share>
bool addUpToOne(const Rows& rows, Share share) {
    double sum = 0;
    for (const auto& row : rows) sum += std::invoke(share, row);
    // Compared with a tolerance because fractions aren't exact: ten shares of 0.1 add up to
    // 0.9999999999999999.
    return std::abs(sum - 1) < 1e-6;
}

// Whether a list of levels begins at `first` and has no gap.
template <class Rows>
bool counted(const Rows& rows, int first) {
    // `first` moves on with each row, so 1, 2, 4 fails at the third row, where 3 is due.
    for (const auto& row : rows)
        if (row.level != first++) return false;
    // An empty list has no gap but doesn't begin at `first` either, so it fails.
    return !rows.empty();
}

using Rewards = std::vector<Ref<const IReward>>;

// Adds up all rewards in this currency. Rewards of other kinds are skipped, so a chest counts as 0
// whatever it may hold.
BigInt moneyIn(const Rewards& rewards, CurrencyType currency) {
    BigInt sum;
    for (const auto& reward : rewards)
        if (const auto money = as<const CurrencyReward>(reward); money && money->currencyType == currency)
            sum += money->amount;
    return sum;
}
// Takes the first cost in this currency. The result is 0 for a present and for a product that is
// paid in something else, so callers must treat 0 as having no such price.
BigInt priceIn(const ProductInfo& product, CurrencyType currency) {
    for (const auto& cost : product.getCost())
        if (const auto price = as<const CurrencyCost>(cost); price && price->currencyType == currency)
            return price->amount;
    return 0;
}

// `keyOf` is a pointer to the member that holds the key, and the keys come in the table's order.
template <class Key, class Table>
std::vector<std::string> keysOf(const Table& table, Key keyOf) {
    std::vector<std::string> keys;
    for (const auto& row : table.allValues()) keys.push_back(std::invoke(keyOf, *row));
    return keys;
}
template <class E>
std::vector<std::string> namesOf() {
    std::vector<std::string> names;
    for (const auto& member : enumerationOf<E>().members) names.emplace_back(member.name);
    return names;
}
bool contains(const std::vector<std::string>& texts, const std::string& text) {
    return std::find(texts.begin(), texts.end(), text) != texts.end();
}
// Looks at a single translation. That the others have the same gaps is checked by texts().
bool hasGap(const LocalizationKey& text, const char* gap = "{0}") {
    return text.localized().find(gap) != std::string::npos;
}

// All "{0}" and "<sprite name=…>" of a text.
std::multiset<std::string> gapsOf(std::string_view text) {
    // A multiset ignores the order but counts repeats: "{0} of {1}" equals "{1}: {0}", while "{0}
    // {0}" differs from "{0}". Translators may therefore move gaps but not drop or double them.
    std::multiset<std::string> gaps;
    // Each entry runs from the opening sign up to the closing one, which is left out: "Pay {0}"
    // gives "{0". Without a closing sign the length is huge and substr cuts it at the end of the
    // text, so an unclosed gap differs from a closed one unless nothing follows it.
    for (std::size_t at = 0; (at = text.find_first_of("{<", at)) != std::string_view::npos; ++at)
        gaps.emplace(text.substr(at, text.find_first_of("}>", at) - at));
    return gaps;
}

// Looks at tables and remembers the rules that don't hold.
class TableRules {
public:
    // In the order of the checks. A rule that several rows break appears once for each of them.
    std::vector<std::string> broken;

    // Tells whether a rule holds for the table as a whole.
    template <class Table>
    void expect(bool holds, const std::string& rule) {
        if (!holds) broken.push_back(Table::instance()->dataPrefix() + ".json: " + rule);
    }

    // Shows each row to `look`, together with what judges it: `expect(holds, rule)`.
    template <class Table, class Look>
    void eachRow(Look look) {
        // The function handed to `look` is named `expect` there and hides the method of that name.
        // Inside a look it therefore judges the row, and outside it the table.
        const auto& table = *Table::instance();
        // Without this an empty table would pass, since no row could break a rule.
        expect<Table>(!table.allValues().empty(), "there are no rows");
        for (const auto& row : table.allValues()) {
            // Adds the row's key to the text, so that the row can be found in the table.
            const auto expectOfRow = [&](bool holds, const std::string& rule) {
                if (!holds)
                    broken.push_back(table.dataPrefix() + ".json, row " + toText(table.keyOf(row)) + ": " + rule);
            };
            try {
                look(*row, expectOfRow);
            } catch (...) {
                // The rest of this row's rules are skipped, but the rows after it are still looked
                // at. Checks rely on this when they use at(0) on a list that may be empty.
                expectOfRow(false, Exception::current().message());
            }
        }
    }

    // Every member of the enumeration that is the table's key has a row.
    template <class Table, class Key>
    void expectRowFor() {
        // Goes by the described members, so a member that is added to the enumeration and its
        // description needs a row at once.
        for (const auto& member : enumerationOf<Key>().members)
            expect<Table>(Table::instance()->containsKey(static_cast<Key>(member.value)),
                          "there is no row for " + std::string(member.name));
    }

    void texts() {
        eachRow<LocalizationInfoManager>([](const LocalizationInfo& text, const auto& expect) {
            // Visits each described public member, so a new language is checked as soon as it is
            // described. The key is among them and must not be empty either.
            boost::mp11::mp_for_each<boost::describe::describe_members<LocalizationInfo, boost::describe::mod_public>>(
                [&](auto language) {
                    const std::string& translated = text.*language.pointer;
                    expect(!translated.empty(), std::string("there is no text in ") + language.name);
                    // The key is no translation and has no gaps to compare. English is compared
                    // with itself, which always holds.
                    if (language.pointer != &LocalizationInfo::key)
                        expect(gapsOf(translated) == gapsOf(text.English),
                               std::string("other gaps or pictures than in English: ") + language.name);
                });
        });
    }

    void worlds() {
        using Table = WorldInfoManager;
        // Holds the tiers met so far. insert() tells whether the tier is new, so only the first
        // world of each tier in the table's order has to be free.
        std::set<Awaken> entered;
        eachRow<Table>([&](const WorldInfo& world, const auto& expect) {
            expect(world.currency == AwakenExtension::toCurrencyType(world.awaken), "it pays in another tier's money");
            if (entered.insert(world.awaken).second)
                expect(world.unlockWorldCostOnMap == 0, "the first world of a tier is free, or nobody can earn there");
            expect(world.eggCountMultiplier > 0 && world.eggHealthMultiplier > 0 && world.eggRewardMultiplier > 0 &&
                       world.elevatorLoadMultiplier > 0 && world.elevatorLoadingSpeedMultiplier > 0 &&
                       world.loadPerTruckMultiplier > 0 && world.truckLoadingSpeedMultiplier > 0,
                   "a factor of 0 stops its economy");
        });
        expect<Table>(Table::instance()->containsKey("1") && Table::instance()->containsKey("2"),
                      "worlds 1 and 2 are missing");
    }

    void floors() {
        // Kept outside the look because it counts across rows. It counts rows and not their
        // numbers, so after a gap each later row is reported too: in 1, 2, 4, 5 both 4 and 5 are
        // wrong.
        int number = 0;
        eachRow<EggRowInfoManager>([&](const EggRowInfo& floor, const auto& expect) {
            expect(floor.row == ++number, "floors are numbered from 1 on, without a gap");
            if (floor.row == 1)
                expect(floor.softCurrencyCost == 0 && !floor.blockage, "the first floor is free, or nobody can start");
            expect(floor.eggHealth > 0 && floor.eggRewardIncreaseMultiplier > 0, "its eggs are worth nothing");
            expect(floor.distance > 0, "a distance of 0 can't be walked");
            // The time matters only for a floor with a blockage; others may leave it at 0.
            expect(!floor.blockage || floor.softCurrencyUnlockTime > 0, "its rocks take no time");
        });
        eachRow<EggLevelInfoManager>([](const EggLevelInfo& egg, const auto& expect) {
            // This holds for each row, so a second level in this table would be reported.
            expect(egg.level == 1, "eggs have a single level");
            expect(egg.eggs > 0 && egg.eggReward > 0, "there is nothing to earn");
        });
    }

    void levels() {
        // Shared by the two tables below, whose rows are the levels themselves, and set back to 0
        // between them.
        int level = 0;
        eachRow<ElevatorLevelInfoManager>([&](const ElevatorLevelInfo& row, const auto& expect) {
            expect(row.level == ++level, "levels are numbered from 1 on, without a gap");
            expect(row.load > 0 && row.loadingSpeed > 0 && row.movementSpeed > 0, "the cage stands still");
        });
        level = 0;
        eachRow<BankLevelInfoManager>([&](const BankLevelInfo& row, const auto& expect) {
            expect(row.level == ++level, "levels are numbered from 1 on, without a gap");
            expect(row.transporter > 0 && row.loadPerTransporter > 0 && row.loadingSpeed > 0 && row.walkingSpeed > 0 &&
                       row.distance > 0,
                   "nobody carries anything");
        });
        // By now `level` is the number of the bank's rows, so 601 are needed at least.
        expect<BankLevelInfoManager>(level > 600, "the last look of the bank comes after level 600");
        // Here a row is no level but holds a whole list of them, so each list is counted on its
        // own.
        eachRow<DragonLevelInfoManager>([](const TowerLevelInfo& dragons, const auto& expect) {
            expect(counted(dragons.list, 1), "levels are numbered from 1 on, without a gap");
            // Together with the rule above this means that level 500 itself exists in each list.
            expect(dragons.list.size() >= 500, "the second tier opens at level 500");
        });
        // The key is a pair of tier and rarity, so each of the combinations needs a row of its
        // own.
        for (const Awaken tier : tiers)
            for (int rarity = 1; rarity <= rarities; ++rarity)
                expect<DragonLevelInfoManager>(
                    DragonLevelInfoManager::instance()->containsKey({tier, static_cast<Rarity>(rarity)}),
                    "there are no levels for rarity " + toText(rarity) + " of " + toText(tier));
    }

    void dragons() {
        using Table = DragonInfoManager;
        // Collects which categories occur in which tier, for the rule about the whole table after
        // the rows.
        std::set<std::pair<Awaken, DragonCategory>> found;
        eachRow<Table>([&](const DragonInfo& dragon, const auto& expect) {
            // Only filled because tryGetValue wants somewhere to put its result. What counts is
            // whether the same index exists in each tier, the dragon's own included.
            Ref<const DragonInfo> other;
            for (const Awaken tier : tiers)
                expect(Table::instance()->tryGetValue(dragon.dragonIndex, tier, other),
                       "it does not exist in " + toText(tier));
            expect(dragon.rarity >= 1 && dragon.rarity <= rarities, "there is no such rarity");
            expect(dragon.attackDamage > 0 && dragon.attackSpeed > 0 && dragon.attackAnimLength > 0, "it never hits");
            found.emplace(dragon.awaken, dragon.category);
        });
        // Both tiers need a dragon for each of these two categories. Other categories may be
        // missing.
        for (const Awaken tier : tiers)
            for (const DragonCategory category : {DragonCategory::Gacha, DragonCategory::Invasion})
                expect<Table>(found.contains({tier, category}),
                              "there is no dragon of " + toText(tier) + " for " + toText(category));
        // Prices go by rarity alone, so there is no loop over the tiers.
        for (int rarity = 1; rarity <= rarities; ++rarity)
            expect<TowerPriceInfoManager>(TowerPriceInfoManager::instance()->containsKey(rarity),
                                          "there is no price for rarity " + toText(rarity));
    }

    template <class Table, class Row>
    void managers() {
        // One check serves the managers of the bank and those of the elevator. `found` collects
        // their tiers, because each tier needs somebody.
        std::set<Awaken> found;
        eachRow<Table>([&](const Row& manager, const auto& expect) {
            // The value is a factor. One that lowers costs has to lie between 0 and 1, any other
            // above 1: 0.8 is good for upgrade costs and harmful for speed, and exactly 1 fails
            // for both. The attribute is compared as text, so that the template works for either
            // kind of row.
            const bool cheaper = toText(manager.attribute) == "reduceUpgradeCost";
            expect(manager.value > 0 && (cheaper ? manager.value < 1 : manager.value > 1), "the skill does harm");
            found.insert(manager.awaken);
        });
        for (const Awaken tier : tiers) expect<Table>(found.contains(tier), "there is nobody for " + toText(tier));
    }

    void talents() {
        // Counts per type, so rows of different types may be mixed as long as each type has its
        // tiers in order. A type that is met for the first time starts at 0.
        std::map<DragonTalentType, int> tier;
        std::map<DragonTalentType, float> sum;
        eachRow<DragonTalentInfoManager>([&](const DragonTalentInfo& talent, const auto& expect) {
            expect(talent.tier == ++tier[talent.type], "tiers are numbered from 1 on, without a gap");
            expect(talent.maxLevel() > 0 && talent.increment > 0, "there is nothing to learn");
            // Each entry holds the prices of one level. Only the first is looked at; more may
            // follow it in other kinds.
            for (const auto& costs : talent.costs)
                expect(!costs.empty() && InfoUtil::parseCommand(costs.front()).name == "DragonSoul",
                       "the first price of a level is in souls");
            // Adds what a type gives when all its tiers are learned. Ten levels of 0.02 and then
            // ten of 0.03 make 0.5, which leaves half the costs. At 1 or more a cost reduction
            // would leave nothing to pay. The row that reaches 1 is reported, and so is each later
            // one of that type.
            sum[talent.type] += talent.increment * static_cast<float>(talent.maxLevel());
            expect(talent.type != DragonTalentType::CostReduction || sum[talent.type] < 1, "levels would cost nothing");
        });
    }

    void prestige() {
        eachRow<PrestigeInfoManager>([](const PrestigeInfo& tier, const auto& expect) {
            // Counted from 0, unlike other lists of levels. If the list is empty, at(0) below
            // throws, and eachRow reports that for the row as well.
            expect(counted(tier.info, 0), "levels are numbered from 0 on, without a gap");
            expect(tier.info.at(0).rewardMultiplier == 1 && tier.info.at(0).damageMultiplier == 1,
                   "level 0 changes nothing");
            // Compares each level with level 0, so a single level in other money is enough to
            // break the rule.
            for (const AwakenPrestigeInfo& level : tier.info)
                expect(level.currency == tier.info.at(0).currency, "a tier is paid in one kind of money");
        });
        for (const Awaken tier : tiers)
            expect<PrestigeInfoManager>(PrestigeInfoManager::instance()->containsKey(tier),
                                        "there is no row for " + toText(tier));
    }

    void draws() {
        using Table = GachaInfoManager;
        // Filled from the rows for dragons only, so a manager that costs one ticket doesn't
        // satisfy the rule after them.
        std::set<std::pair<CurrencyType, int>> prices;  // of a dragon
        eachRow<Table>([&](const GachaInfo& gacha, const auto& expect) {
            expect(addUpToOne(gacha.rewards, &GachaInfoRow::percentage), "the shares don't add up to 1");
            expect(gacha.costAmount() > 0 && gacha.increasePerGacha > 0, "it has no price");
            if (gacha.type == InventoryItemType::Dragon) prices.emplace(gacha.currencyType(), gacha.costAmount());
            // What `reward` means depends on the type of the gacha, so canBeDrawn gets both.
            for (const GachaInfoRow& row : gacha.rewards)
                expect(canBeDrawn(gacha.type, row.reward), "nobody can be drawn as " + row.reward);
        });
        expect<Table>(prices.contains({CurrencyType::GachaTicket, 1}), "no dragon costs one ticket");
        for (const auto type : {InventoryItemType::BankManager, InventoryItemType::ElevatorManager})
            for (const Awaken tier : tiers) {
                // The id comes from the controller's own function, so that the check looks for the
                // very name the game will ask for.
                const std::string id = GachaController::getSoftGachaID(type, tier);
                expect<Table>(Table::instance()->containsKey(id), "there is no row " + id);
            }
    }
    // For managers the reward is the id of a row in their table. For the rest it is the name of a
    // rarity, and at least one dragon of that rarity has to be there to be drawn.
    static bool canBeDrawn(InventoryItemType type, const std::string& reward) {
        if (type == InventoryItemType::BankManager) return BankManagerInfoManager::instance()->containsKey(reward);
        if (type == InventoryItemType::ElevatorManager)
            return ElevatorManagerInfoManager::instance()->containsKey(reward);
        return !DragonInfoManager::instance()->gachaRarity(EnumExtension::parseAsEnum<Rarity>(reward, true)).empty();
    }

    void rooms() {
        eachRow<TreehouseInfoManager>([](const TreehouseInfo& room, const auto& expect) {
            expect(counted(room.list, 1), "levels are numbered from 1 on, without a gap");
            // The effect is a factor, and the comparison of two truths wants it below 1 for the
            // cooldown and not below 1 for other rooms. A cooldown of 0.9 passes and one of 1
            // fails, while 1 passes anywhere else.
            for (const TreehouseLevelInfo& level : room.list)
                expect(level.effectValue > 0 &&
                           (level.effectValue < 1) == (room.type == TreehouseType::dragonCooldownReduction),
                       "level " + toText(level.level) + " does harm");
        });
        expectRowFor<TreehouseInfoManager, TreehouseType>();
    }

    void accessories() {
        using Table = AccessoriesInfoManager;
        // Pairs of type and tier. They find duplicates here and are needed again for the chests,
        // so the accessories must be read before those.
        std::set<std::pair<AccessoriesType, int>> found;
        eachRow<Table>([&](const AccessoriesInfo& accessory, const auto& expect) {
            expect(found.emplace(accessory.type, accessory.tier).second, "another one has its type and tier");
            expect(AccessoriesLevelInfoManager::instance()->containsKey(accessory.tier), "its tier has no levels");
        });
        // The lookup comes first in the condition, because `accessory` is null when the row is
        // missing. A row that exists but has another type breaks the same rule.
        for (const auto& [type, id] : AccessoriesController::defaults()) {
            Ref<const AccessoriesInfo> accessory;
            expect<Table>(Table::instance()->tryGetValue(id, accessory) && accessory->type == type,
                          "row " + id + " is what everybody wears first as " + toText(type));
        }
        eachRow<AccessoriesLevelInfoManager>([](const AccessoriesLevelInfo& tier, const auto& expect) {
            expect(counted(tier.list, 1), "levels are numbered from 1 on, without a gap");
            // Reports each such level by its number, as one row holds many of them.
            for (const AccessoriesInfoRow& level : tier.list)
                expect(level.numberToLevelUp > 0, "level " + toText(level.level) + " never ends");
        });

        eachRow<ChestInfoManager>([&](const ChestInfo& chest, const auto& expect) {
            expect(addUpToOne(chest.rewards, &ChestRewardList::percentage), "the shares don't add up to 1");
            // An accessory of the right tier is enough, whatever its type. A chest that can bring
            // a tier without accessories would have nothing to pick from.
            for (const ChestRewardList& row : chest.rewards)
                expect(std::any_of(found.begin(), found.end(),
                                   [&](const auto& item) { return item.second == static_cast<int>(row.rewardTier); }),
                       "there is no accessory of " + toText(row.rewardTier));
        });
        expectRowFor<ChestInfoManager, ChestTier>();
    }

    void bountyMissions() {
        constexpr int places = 6;  // for dragons in the arena
        // Each row is one difficulty with its own list of missions, so chances and numbers start
        // afresh in each.
        eachRow<BountyMissionInfoManager>([](const BountyMissionInfo& row, const auto& expect) {
            expect(addUpToOne(row.list, &BountyMissionItemInfo::probability), "the chances don't add up to 1");
            int index = 0;
            for (const BountyMissionItemInfo& mission : row.list) {
                // Built before `index` moves on, so the text names the place that was expected
                // here, even if the mission has another number.
                const std::string name = "mission " + toText(index) + ": ";
                expect(mission.index == index++, name + "missions are numbered from 0 on, without a gap");
                expect(mission.fightDuration > 0 && mission.hpMultiplier > 0, name + "there is nothing to fight");
                expect(mission.maxAgent > 0 && mission.maxAgent <= places, name + "so many dragons can't go");
                // Asking for 3 rewards from a list of 2 breaks this. The size is cast so that both
                // sides of the comparison are signed.
                expect(mission.rewardCount > 0 && mission.rewardCount <= static_cast<int>(mission.rewardList.size()),
                       name + "so many rewards can't be drawn");
                expect(RarityDpsInfoManager::instance()->containsKey(mission.rarity), name + "there is no such rarity");
            }
        });
        expectRowFor<BountyMissionInfoManager, Difficulty>();
        // The missions above use only some rarities perhaps, so the full range is checked as well.
        for (int rarity = 1; rarity <= rarities; ++rarity)
            expect<RarityDpsInfoManager>(RarityDpsInfoManager::instance()->containsKey(rarity),
                                         "there is no row for rarity " + toText(rarity));
    }

    void expeditions() {
        using Table = ExpeditionInfoManager;
        eachRow<Table>([](const ExpeditionInfo& route, const auto& expect) {
            const auto seconds = &ExpeditionController::stringToSeconds;
            // Both are texts and have to be turned into seconds before they can be compared. 3600
            // with a variation of 3600 could end at 0 and fails, while a variation of 3599 leaves
            // a second.
            expect(seconds(route.duration) > seconds(route.durationVariation), "it may take no time at all");
            expect(route.rewardCount > 0, "there is nothing to find");
            // These are the shares of the finds within one route. The rule after the rows is about
            // the routes themselves, whose chances add up to 1 across the table.
            expect(addUpToOne(route.drawableRewards(), &DrawableReward::probability), "the shares don't add up to 1");
        });
        expect<Table>(addUpToOne(Table::instance()->allValues(), &ExpeditionInfo::probability),
                      "the shares of its rows don't add up to 1");
        expectRowFor<Table, ExpeditionRarity>();
    }

    void products() {
        using Table = ProductInfoManager;
        using enum ProductCategory;
        // What a section must hold. Bundles and Hidden are left out on purpose of the lookup
        // below: their products may contain anything.
        static const std::map<ProductCategory, RewardType> contents{{Addon, RewardType::NonConsumable},
                                                                    {Boost, RewardType::Boost},
                                                                    {Chest, RewardType::Chest},
                                                                    {DailyDelivery, RewardType::Subscription},
                                                                    {DailyReward, RewardType::DailyReward},
                                                                    {HardCurrency, RewardType::Currency},
                                                                    {InstantCash, RewardType::InstantCash}};
        eachRow<Table>([&](const ProductInfo& product, const auto& expect) {
            const Rewards rewards = product.getRewards();
            // The test for an empty list is needed, as all_of is true for one. Further down at(0)
            // throws for such a product, which ends the look at this row.
            expect(!rewards.empty() && std::all_of(rewards.begin(), rewards.end(),
                                                   [](const auto& reward) { return reward->isWorthSomething(); }),
                   "the player gets nothing");
            const ProductCategory section = product.category;
            // Holds in both directions: what is in these three sections must be sold once, and
            // what is in any other must not.
            expect(product.oneTimePurchase == (section == Addon || section == Bundles || section == Hidden),
                   "its section says whether it is sold once");
            // The sections that may hold presents are sold once by the rule above, so nobody can
            // take a present again and again. A hidden product needs a price even though it is
            // sold once.
            expect(!product.cost.empty() || section == Addon || section == Bundles, "a present is given once");
            // A present has no costs and skips this loop. With several costs each has to be money.
            for (const auto& cost : product.getCost()) {
                const auto price = as<const CurrencyCost>(cost);
                expect(price && price->amount > 0, "its price is no money");
            }
            const auto content = contents.find(section);
            // In a listed section a product has exactly one reward, and it is of the section's
            // kind.
            if (content != contents.end())
                expect(!product.isBundle() && rewards.at(0)->type() == content->second, "it lies in the wrong section");
            expect(product.isBundle() || rewards.at(0)->type() != RewardType::DragonSoul,
                   "single souls can't be shown to whoever buys them");
            // The reward has to name the product itself: the one with id "Double_Forever_Idle"
            // gives "NonConsumable(Double_Forever_Idle)".
            if (section == Addon)
                expect(product.rewards.at(0) == "NonConsumable(" + product.productId + ")", "it gives another product");
            // What is sold once can't be bought in circles, so it may bring more than it costs. A
            // subscription shows no gems here, since they come with its deliveries, and
            // subscriptions() looks at those.
            if (!product.oneTimePurchase) expectNoGain(product, rewards, 1, expect);
        });
        for (const char* id : {"Double_Forever_Idle", "Double_Forever_Income", "BountyTicket_Expansion",
                               "Awakening_Ingredient_Reduction"})
            expect<Table>(Table::instance()->containsKey(id), "there is no row " + std::string(id));
    }
    // Gems that bring more gems, also by way of the tickets that are sold for them, would never end.
    template <class Expect>
    static void expectNoGain(const ProductInfo& product, const Rewards& rewards, int times, const Expect& expect) {
        // `times` is how often the rewards come. For a price of 100 gems that brings 5 tickets, a
        // sale of 20 gems for 1 ticket gives 5 * 20 = 100, which is all of the price, so it counts
        // as a gain. With 19 gems it would be 95 and pass.
        const BigInt price = priceIn(product, CurrencyType::HardCurrency);
        // Without a price in gems no circle can start here.
        if (price == 0) return;
        const BigInt gems = moneyIn(rewards, CurrencyType::HardCurrency) * times;
        const BigInt tickets = moneyIn(rewards, CurrencyType::GachaTicket) * times;
        // Getting exactly the price back is a gain too, because anything else in the product would
        // then be free without end.
        bool gain = gems >= price;
        // Only the part of the price that the gems don't cover has to come back by tickets. Both
        // sides are multiplied by the price of the sale instead of dividing by it, so nothing is
        // lost to rounding.
        for (const auto& sale : ProductInfoManager::instance()->ofCategory(ProductCategory::HardCurrency))
            if (const BigInt each = priceIn(*sale, CurrencyType::GachaTicket); each > 0)
                gain |= tickets * moneyIn(sale->getRewards(), CurrencyType::HardCurrency) >= (price - gems) * each;
        expect(!gain, "it brings more gems than it costs");
    }

    void subscriptions() {
        eachRow<SubscriptionInfoManager>([&](const SubscriptionInfo& subscription, const auto& expect) {
            const auto product = subscription.productInfo();
            // Null if the first reward is no subscription. That breaks the next rule, and the test
            // before expectNoGain keeps the duration from being read.
            const auto sale = as<const SubscriptionReward>(product->getRewards().at(0));
            expect(sale && sale->subscriptionType == subscription.type, "its product sells another");
            expect(!subscription.rewards.empty(), "nothing is delivered");
            // The rewards are those of one day, so they count once for each day: 30 days of 10
            // gems are 300, which is too much for a price of 250.
            if (sale) expectNoGain(*product, subscription.getRewards(), sale->duration, expect);
        });
        expectRowFor<SubscriptionInfoManager, SubscriptionType>();
    }

    void offers() {
        using Table = PackageInfoManager;
        const auto& table = *Table::instance();
        eachRow<Table>([&](const PackageInfo& offer, const auto& expect) {
            const auto product = offer.productInfo();
            expect(product->category == ProductCategory::Hidden, "its product is in the shop, too");
            expect(TimeResolver::decodeTime(offer.effectTime) > 0 && TimeResolver::decodeTime(offer.coolDown) > 0,
                   "it takes no time");
            // An empty name ends the chain and is allowed.
            for (const std::string& next : {offer.purchasedNext, offer.rejectedNext})
                expect(next.empty() || table.containsKey(next), "it leads to no offer");
            // Follows the purchases for as many steps as there are offers. A chain without a
            // circle ends sooner, so a name that is left over proves one: with two offers that
            // lead to each other, `next` is still set after two steps. Without the limit the loop
            // would never end. Only purchases are followed, so rejected offers may lead round.
            std::string next = offer.purchasedNext;
            for (std::size_t i = 0; i < table.allValues().size() && !next.empty(); ++i)
                next = table.get(next)->purchasedNext;
            expect(next.empty(), "whoever buys everything is led round for ever");
        });
        expect<Table>(table.containsKey(PackageController::STARTER_PACK), "there is no first offer");
    }

    void everyDay() {
        eachRow<DailyMissionInfoManager>([](const DailyMissionInfo& mission, const auto& expect) {
            expect(mission.value > 0 && mission.getReward()->isWorthSomething(), "there is nothing to do or to win");
            // Only the gap is looked for, not what stands around it.
            expect(hasGap(mission.description), "its text doesn't say how much there is to do");
        });
        expectRowFor<DailyMissionInfoManager, DailyMissionType>();
        eachRow<DailyRewardInfoManager>([](const DailyRewardInfo& calendar, const auto& expect) {
            // Holds in both directions: the standard calendar must be free and any other must not.
            expect(calendar.free() == (calendar.type == DailyRewardType::Standard), "only the first calendar is free");
            expect(calendar.list.size() == 30, "the days cover a picture of 30");
            // Starts anew for each calendar. With the rule about 30 entries this means days 1 to
            // 30 without a gap.
            int day = 0;
            for (const DailyRewardItemInfo& present : calendar.list)
                expect(present.day == ++day && present.getReward()->isWorthSomething(),
                       "day " + toText(day) + " is missing or brings nothing");
            // A free calendar isn't sold, so there is no product to compare it with.
            if (calendar.free()) return;
            const auto product = ProductInfoManager::instance()->get(calendar.productId);
            // Null if the product gives something else first, which the next rule reports.
            const auto sale = as<const DailyRewardReward>(product->getRewards().at(0));
            expect(sale && sale->dailyRewardType == calendar.type, "its product sells another");
        });
        expectRowFor<DailyRewardInfoManager, DailyRewardType>();
    }

    void achievements() {
        // Places have to be unique but may have gaps, unlike the numbers of missions.
        std::set<int> orders;
        std::set<AchievementType> types;
        eachRow<AchievementInfoManager>([&](const AchievementInfo& achievement, const auto& expect) {
            types.insert(achievement.type);
            expect(orders.insert(achievement.order).second, "another one has its place");
            // The names that the id may have. Two types need a currency or a world; for all others
            // the list holds only an empty text, so their id has to be empty.
            const auto which = achievement.type == AchievementType::CurrentSoftCurrency ? namesOf<CurrencyType>()
                               : achievement.type == AchievementType::WorldProgress     ? worldIds()
                                                                                        : std::vector<std::string>{""};
            expect(contains(which, achievement.id), "there is nothing to measure");
            expect(hasGap(achievement.description), "its text doesn't say how much there is to reach");
            BigInt reached = 0;
            // exchange() returns the step before and stores this one, so steps have to rise: in
            // 10, 50, 50 the third fails. The first is compared with 0.
            for (const AchievementLevelInfo& level : achievement.progress)
                expect(level.value > std::exchange(reached, level.value) && level.getReward()->isWorthSomething(),
                       toText(level.value) + " is reached already, or brings nothing");
            // `reached` is the last step now. It is still 0 when there are no steps, and that
            // fails as well.
            expect(reached > 0 && reached <= most(achievement.type), "nobody can get so far");
        });
        // A set of types can't be larger than the enumeration, so equal sizes mean that each type
        // occurs.
        expect<AchievementInfoManager>(types.size() == enumerationOf<AchievementType>().members.size(),
                                       "something is never measured");
    }
    static std::vector<std::string> worldIds() { return keysOf(*WorldInfoManager::instance(), &WorldInfo::worldID); }
    // The highest value a type can reach, taken from the tables so that it grows with them. For
    // levels and floors the number of rows is the highest number, as they are counted from 1
    // without a gap.
    static BigInt most(AchievementType type) {
        const auto rows = [](const auto& table) { return BigInt(table->allValues().size()); };
        switch (type) {
            case AchievementType::BankLevel:
                return rows(BankLevelInfoManager::instance());
            case AchievementType::ElevatorLevel:
                return rows(ElevatorLevelInfoManager::instance());
            case AchievementType::DragonLevel:
                // The list of the first row stands for all, so a longer list elsewhere doesn't
                // raise the limit.
                return DragonLevelInfoManager::instance()->getFirst()->list.size();
            case AchievementType::UniqueDragons:
                return rows(DragonInfoManager::instance());
            case AchievementType::UnlockedWorld:
                return rows(WorldInfoManager::instance());
            case AchievementType::UniqueWeapons:
                return rows(AccessoriesInfoManager::instance());
            case AchievementType::WorldProgress:
                return rows(EggRowInfoManager::instance());
            case AchievementType::CurrentSoftCurrency:
            case AchievementType::LoginDay:
                break;
        }
        // Money and days have no last row. The number is 1 with 60 zeros, too large for a built-in
        // integer, so it is built from text.
        return BigInt("1" + std::string(60, '0'));  // without an end
    }

    void mainMissions() {
        using enum MainMissionType;
        int id = 0;
        std::set<std::string> titles;
        // The key is the type followed by the parameter, so the bank of each world has goals of
        // its own.
        std::map<std::string, int> reached;  // by what never falls again
        eachRow<MainMissionInfoManager>([&](const MainMissionInfo& mission, const auto& expect) {
            expect(mission.missionId == ++id, "missions are numbered from 1 on, without a gap");
            expect(titles.insert(mission.title.key).second, "another one has its title");
            expect(mission.value > 0 && mission.getReward()->isWorthSomething(), "there is nothing to do or to win");
            expect(hasGap(mission.description), "its text doesn't say what there is to do");
            // An empty list means that this type takes no parameter, and then the mission must
            // have none. Otherwise it needs exactly one, and the list has to contain it.
            const auto which = parametersOf(mission.type);
            expect(mission.parameters.size() == (which.empty() ? 0u : 1u) &&
                       (which.empty() || contains(which, mission.parameter())),
                   "there is nothing to measure");
            // These types name a world besides the amount, so the text needs a second gap.
            if (mission.type == LevelUpBank || mission.type == LevelUpElevator || mission.type == UnlockFloor)
                expect(hasGap(mission.description, "{1}"), "its text doesn't say in which world");
            // For these types a goal has to be higher than the one before it, or the mission would
            // be done at once. For one world 10 and then 25 is fine, and a 20 after that fails.
            // The 20 is stored all the same, so the next is compared with it. Types that aren't
            // listed may repeat a goal.
            for (const auto type : {LevelUpDragon, LevelUpBank, LevelUpElevator, UnlockFloor, UnlockWorld, Gacha,
                                    Prestige, LevelUpTalent})
                if (mission.type == type)
                    expect(mission.value > std::exchange(reached[toText(type) + mission.parameter()], mission.value),
                           "an earlier one has asked for that");
        });
    }
    // Names come from the tables and enumerations where there are some, so a new world or gacha is
    // accepted without a change here.
    static std::vector<std::string> parametersOf(MainMissionType type) {
        switch (type) {
            case MainMissionType::LevelUpBank:
            case MainMissionType::LevelUpElevator:
            case MainMissionType::UnlockFloor:
            case MainMissionType::UnlockWorld:
                return worldIds();
            case MainMissionType::Gacha:
                return keysOf(*GachaInfoManager::instance(), &GachaInfo::gachaID);
            case MainMissionType::CollectCurrency:
                return namesOf<CurrencyType>();
            case MainMissionType::UseItem:
                return {"InstantCash", "Boost"};
            case MainMissionType::Prestige:
            case MainMissionType::Awaken:
                return {"Awaken0", "Awaken1"};
            default:
                return {};
        }
    }
};

}  // namespace

std::vector<std::string> brokenTableRules() {
    TableRules rules;
    rules.texts();
    rules.worlds();
    rules.floors();
    rules.levels();
    rules.dragons();
    // Both types have to be written out, since the method has no parameter to deduce them from.
    rules.managers<BankManagerInfoManager, BankManagerInfo>();
    rules.managers<ElevatorManagerInfoManager, ElevatorManagerInfo>();
    rules.talents();
    rules.prestige();
    rules.draws();
    rules.rooms();
    rules.accessories();
    rules.bountyMissions();
    rules.expeditions();
    rules.products();
    rules.subscriptions();
    rules.offers();
    rules.everyDay();
    rules.achievements();
    rules.mainMissions();
    // Nothing is asked of these rows but that they exist.
    rules.expectRowFor<DailyLimitInfoManager, DailyLimitType>();
    // A member of a local object isn't moved by itself on return, so without this the list would
    // be copied.
    return std::move(rules.broken);
}

}  // namespace Kelmar::inline Hoardkeep
