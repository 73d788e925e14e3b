/*
 * Checks the rules that hold across the game's configuration tables: loaded as they are they must
 * draw no complaint, and with one cell altered per rule they must draw exactly the expected
 * messages. ChangedTables takes the place of the plain disk storage and edits a table's text on
 * its way to the loader. TableRules::brokenBy loads through it, waits until the load has ended and
 * returns what brokenTableRules() reports. That function takes no argument, so it judges whatever
 * tables were loaded last, and the load has to be finished first.
 */
#include "rules/table_rules.h"

#include <gmock/gmock.h>

#include "engine/files.h"
#include "rules/config_data_loader.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

// The game's own tables, with some of their cells changed.
class ChangedTables final : public DiskStorage {
public:
    // `table` is the file's name without its ".bytes" ending. `from` is searched for as plain
    // text, not as JSON, so it has to match the table's spacing and quotes to the letter.
    struct Change {
        std::string table, from, to;
    };
    explicit ChangedTables(std::vector<Change> changes = {})
        : DiskStorage(engine::Paths::streaming() + "/ConfigData"), changes_(std::move(changes)) {}

    // The reading itself is left to DiskStorage; the edit is chained to its future and runs on the
    // bytes once they are there. The lambda holds `this` as a bare pointer, so the storage has to
    // outlive the read. In brokenBy the local shared pointer sees to that, as it lasts until the
    // load is completed.
    FileFuture getContent(const std::string& path, const std::string& version) override {
        return DiskStorage::getContent(path, version)->map([this, path](const FileBytes& bytes) {
            std::string text = bytes.text();
            for (const auto& [table, from, to] : changes_) {
                // The whole path is compared, so a misspelt table name matches nothing and the
                // check below isn't even reached. Such a slip shows only later, as a message that
                // fails to appear.
                if (path != table + ".bytes") continue;
                // Only the first occurrence is replaced, and changes to the same table build on
                // each other in list order. A pattern therefore has to be specific enough to hit
                // the intended row first, also after the earlier changes.
                const auto at = text.find(from);
                // A pattern that has gone from the table is named right here, rather than showing
                // only as a missing message at the end. EXPECT_NE doesn't leave the lambda, hence
                // the second check: replace() at npos would throw std::out_of_range.
                EXPECT_NE(at, std::string::npos) << from;
                if (at != std::string::npos) text.replace(at, from.size(), to);
            }
            return FileBytes(text);
        });
    }

private:
    std::vector<Change> changes_;
};

class TableRules : public RunningEngine {
protected:
    static std::vector<std::string> brokenBy(std::vector<ChangedTables::Change> changes) {
        const auto tables = std::make_shared<ChangedTables>(std::move(changes));
        const auto loading = ConfigDataLoader::instance()->load(tables);
        engine::Engine::runUntil([&] { return loading->isCompleted(); });
        return brokenTableRules();
    }
};

}  // namespace

// The counterpart to the next test: as the unchanged tables draw no message, each one that appears
// there stems from a change.
TEST_F(TableRules, HoldInTheGame) { EXPECT_THAT(brokenBy({}), testing::IsEmpty()); }

TEST_F(TableRules, NameTheRowThatBreaksThem) {
    // Each change is paired with the one message it must cause, which may name another table than
    // the changed one: raising the gems in ProductInfo from 35 to 60 is reported for
    // SubscriptionInfo. Many patterns take in neighbouring cells to pin down their row, so
    // rebalancing or reordering a table can mean adapting its pattern here. Strings holding `)"`
    // themselves, such as "Currency(HardCurrency,100)", need the R"x(…)x" form, since a plain
    // R"(…)" would end in the middle of them.
    const std::vector<std::pair<ChangedTables::Change, std::string>> cases = {
        {{"LocalizationInfo", "Alles abholen", ""},
         "LocalizationInfo.json, row AchievementUI_ClaimAll: there is no text in German"},
        {{"LocalizationInfo", "Gewinne Kopfgeldkämpfe: {0}", "Gewinne Kopfgeldkämpfe: {O}"},
         "LocalizationInfo.json, row DailyMission_ClearBountyMission_Description: other gaps or pictures than in "
         "English: "
         "German"},
        {{"WorldInfo", R"("unlockWorldCostOnMap": "0")", R"("unlockWorldCostOnMap": "5")"},
         "WorldInfo.json, row 1: the first world of a tier is free, or nobody can earn there"},
        {{"WorldInfo", R"("currency": "Soft1")", R"("currency": "Soft0")"},
         "WorldInfo.json, row 4: it pays in another tier's money"},
        {{"EggRowInfo", R"("row": 1, "softCurrencyCost": "0")", R"("row": 1, "softCurrencyCost": "1")"},
         "EggRowInfo.json, row 1: the first floor is free, or nobody can start"},
        {{"EggRowInfo", R"("row": 30,)", R"("row": 31,)"},
         "EggRowInfo.json, row 31: floors are numbered from 1 on, without a gap"},
        {{"ElevatorLevelInfo", R"("movementSpeed": 1.02)", R"("movementSpeed": 0)"},
         "ElevatorLevelInfo.json, row 2: the cage stands still"},
        {{"BankLevelInfo", R"("level": 1000,)", R"("level": 1001,)"},
         "BankLevelInfo.json, row 1001: levels are numbered from 1 on, without a gap"},
        {{"BankManagerInfo", R"("value": 0.7)", R"("value": 1.7)"},
         "BankManagerInfo.json, row tilda: the skill does harm"},
        {{"DragonInfo", R"("rarity": 6)", R"("rarity": 7)"}, "DragonInfo.json, row opalurra: there is no such rarity"},
        {{"DragonTalentInfo", "DragonSoul(5)", "Currency(Soft0,5)"},
         "DragonTalentInfo.json, row (DamageMultiplier, 1): the first price of a level is in souls"},
        {{"TowerPriceInfo", R"("rarity": 6)", R"("rarity": 8)"}, "TowerPriceInfo.json: there is no price for rarity 6"},
        {{"PrestigeInfo", R"("rewardMultiplier": 1,)", R"("rewardMultiplier": 2,)"},
         "PrestigeInfo.json, row Awaken0: level 0 changes nothing"},
        {{"GachaInfo", R"("percentage": 0.45)", R"("percentage": 0.5)"},
         "GachaInfo.json, row dragon: the shares don't add up to 1"},
        {{"GachaInfo", R"("reward": "skitter")", R"("reward": "nobody")"},
         "GachaInfo.json, row elevatorAwaken0: nobody can be drawn as nobody"},
        {{"TreehouseInfo", R"("effectValue": 0.95)", R"("effectValue": 1.05)"},
         "TreehouseInfo.json, row dragonCooldownReduction: level 1 does harm"},
        {{"AccessoriesInfo", R"("name": "Accessory_8", "tier": 2)", R"("name": "Accessory_8", "tier": 1)"},
         "AccessoriesInfo.json, row 8: another one has its type and tier"},
        {{"AccessoriesLevelInfo", R"("numberToLevelUp": 2)", R"("numberToLevelUp": 0)"},
         "AccessoriesLevelInfo.json, row 1: level 1 never ends"},
        {{"ChestInfo", R"("percentage": 0.28)", R"("percentage": 0.2)"},
         "ChestInfo.json, row NormalChest: the shares don't add up to 1"},
        {{"DailyMissionInfo", R"("type": "ApplyBoost", "title": "DailyMission_ApplyBoost",)",
          R"("type": "LevelUpBank", "title": "DailyMission_ApplyBoost",)"},
         "DailyMissionInfo.json: there is no row for ApplyBoost"},
        {{"DailyRewardInfo", R"x("day": 30, "reward": "Currency(HardCurrency,100)")x",
          R"x("day": 30, "reward": "Currency(HardCurrency,0)")x"},
         "DailyRewardInfo.json, row Standard: day 30 is missing or brings nothing"},
        {{"AchievementInfo", R"("value": "600")", R"("value": "60000")"},
         "AchievementInfo.json, row BankLevel: nobody can get so far"},
        {{"AchievementInfo", R"("order": 9)", R"("order": 10)"},
         "AchievementInfo.json, row UniqueWeapons: another one has its place"},
        {{"MainMissionInfo", R"("value": 2, "parameters": ["1"])", R"("value": 1, "parameters": ["1"])"},
         "MainMissionInfo.json, row 4: an earlier one has asked for that"},
        {{"MainMissionInfo", R"("parameters": ["Soft1"])", R"("parameters": ["Soft9"])"},
         "MainMissionInfo.json, row 67: there is nothing to measure"},
        {{"DailyLimitInfo", R"({"type": "DailyGacha", "dailyLimit": 1})",
          R"({"type": "AdBoost_watchAd", "dailyLimit": 1})"},
         "DailyLimitInfo.json: there is no row for DailyGacha"},
        {{"ProductInfo", R"x("Boost_x2", "cost": "Currency(HardCurrency,40)")x", R"("Boost_x2", "cost": "")"},
         "ProductInfo.json, row Boost_x2: a present is given once"},
        {{"ProductInfo", "NonConsumable(Double_Forever_Idle)", "NonConsumable(Double_Forever_Income)"},
         "ProductInfo.json, row Double_Forever_Idle: it gives another product"},
        {{"ProductInfo", "Currency(HardCurrency,35)", "Currency(HardCurrency,60)"},
         "SubscriptionInfo.json, row StandardDailyDelivery: it brings more gems than it costs"},
        {{"PackageInfo", R"("productId": "Offer_Wardrobe")", R"("productId": "Party_Barrel")"},
         "PackageInfo.json, row Package_Popup_wardrobe: its product is in the shop, too"},
        {{"PackageInfo", R"("effectTime": "2d")", R"("effectTime": "0")"},
         "PackageInfo.json, row Package_Popup_grumbalt: it takes no time"},
    };
    // All changes go into a single load. That works only as long as none of them causes a second
    // message or hides another's, so a new case has to be checked against those already there. The
    // two for GachaInfo, for instance, touch different rows: raising a share from 0.45 to 0.5
    // spoils the sum for "dragon", while the unknown reward is reported for "elevatorAwaken0".
    std::vector<ChangedTables::Change> changes;
    std::vector<std::string> broken;
    for (const auto& [change, fault] : cases) {
        changes.push_back(change);
        broken.push_back(fault);
    }
    // The match is one to one in both directions: a message too many fails just as a missing one
    // does. Only the order in which the rules report is left open.
    EXPECT_THAT(brokenBy(changes), testing::UnorderedElementsAreArray(broken));
}
