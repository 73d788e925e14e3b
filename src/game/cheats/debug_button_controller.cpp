/*
 * Draws the grid of cheat buttons and holds the actions behind them. The list of a panel is built
 * once at the start; after that onGui lays it out anew on each call and runs the action of a
 * pressed button on the spot. Most actions go through the controllers and rewards that the game
 * itself uses, so their effects reach the player's real state. Calls to the backend return at once
 * and report in the log when the answer comes. Both panels share the drawing and differ in their
 * list and in the name that the setting must match.
 */
#include "game/cheats/debug_button_controller.h"

#include <cmath>

#include "core/format_text.h"
#include "engine/device.h"
#include "engine/gui.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "online/synchronized_time.h"
#include "rules/campaigns/invasion_service.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/game_run.h"
#include "rules/flow/shell_service.h"
#include "rules/items/chest_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/shop/shop_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;
using enum CurrencyType;

// 10 to the power of 125, kept as text because no built-in integer can hold it.
const std::string currencyValueString = "1" + std::string(125, '0');

void add(std::initializer_list<CurrencyType> currencies) {
    for (const CurrencyType type : currencies)
        UserProfileController::instance()->addMoney(type, BigInt(currencyValueString));
}

// Takes away exactly what the purse holds of each currency. A refusal is logged, and the next
// currency still has its turn.
void reset(std::initializer_list<CurrencyType> currencies) {
    auto& purse = *UserProfileController::instance();
    for (const CurrencyType type : currencies)
        if (const auto paid = purse.reduceMoney(type, purse.currencyMap->at(type)); paid.hasException())
            Log::exception(paid.exception());
}

// Each multiplier becomes a reward of its own: {2, 5, 10} dispatches three boosts of the same
// length.
void addBoosts(std::initializer_list<int> multipliers, int seconds) {
    for (const int multiplier : multipliers) InventoryController::dispatchReward(BoostReward(multiplier, seconds, 1));
}

// Without a tier every row of the table is visited, so a dragon that has a row for several tiers
// comes up once for each.
template <class Act>
void forDragons(std::optional<Awaken> tier, Act act) {
    for (const auto& dragon : DragonInfoManager::instance()->allValues())
        if (!tier || dragon->awaken == *tier) act(*dragon);
}

void addDragons(std::optional<Awaken> tier) {
    forDragons(tier, [](const DragonInfo& dragon) {
        InventoryController::dispatchReward(CharacterReward(CharacterType::Dragon, dragon.id));
    });
}

// Specific souls are addressed by dragonIndex and not by id, and each dragon of the lowest tier
// gets 30.
void addSouls() {
    forDragons(Awaken::Awaken0, [](const DragonInfo& dragon) {
        InventoryController::dispatchReward(DragonSoulReward(SoulType::Specific, dragon.dragonIndex, 30));
    });
}

// For general souls the second argument is a rarity, here 1 to 6, where specific ones take a
// dragon's index.
void addWildSouls() {
    for (int rarity = 1; rarity <= 6; ++rarity)
        InventoryController::dispatchReward(DragonSoulReward(SoulType::General, rarity, 100));
}

void addChests() {
    using enum ChestTier;
    for (const ChestTier tier : {LegendaryChest, UncommonChest, NormalChest, RareChest})
        ChestController::instance()->addChest(tier, 1);
}

// Puts the characters straight into the inventory, without the reward dispatch that addDragons
// uses. Table and type have to belong together, as nothing here compares them.
template <class Table>
void addAll(CharacterType type) {
    for (const auto& character : Table::instance()->allValues())
        InventoryController::instance()->addCharacterItem(character->id, type);
}

void addCharacters() {
    addAll<DragonInfoManager>(CharacterType::Dragon);
    addAll<ElevatorManagerInfoManager>(CharacterType::ElevatorManager);
    addAll<BankManagerInfoManager>(CharacterType::BankManager);
}

// Tells in the log, where it is seen at once, that the backend has answered, and what.
template <class T, class Tell>
void tell(const Ref<Future<T>>& answer, const std::string& that, Tell what) {
    // The callback may run long after the button was pressed, so it holds copies of the headline
    // and of the handler. An empty headline is left out, and a failed answer never reaches the
    // handler.
    answer->onComplete([that, what](const Validation<T>& reply) {
        if (!that.empty()) Log::warning(that);
        reply.hasException() ? Log::exception(reply.exception()) : what(reply.value());
    });
}

void startInvasion() {
    using Invasion = InvasionProtocol::GetInvasionResponse;
    // Runs the newest uploaded revision of the cloud script, which needn't be the one that is
    // live. The dates come back as Unix timestamps and are turned into readable ones for the log.
    tell(PlayFabController::instance()->executeCloudScript<Invasion>(
             "generateDevelopmentInvasion", OrderedMap<std::string, int>(), PlayFabScriptCall::Revision::Latest),
         "on complete calling", [](const Invasion& invasion) {
             Log::warning(formatText("index: {0}, start: {1}, end: {2}", invasion.invasionIndex,
                                     SynchronizedTime::parseUnixTimestamp(invasion.eventStartDate).toString(),
                                     SynchronizedTime::parseUnixTimestamp(invasion.eventEndDate).toString()));
         });
}

void tellInvasion() {
    tell(PlayFabController::instance()->getTitleData({InvasionService::invasionDetail()}),
         "Get Data on complete calling", [](const PlayFabController::Texts& data) {
             for (const auto& [key, value] : data) Log::warning("k: " + key + ", v: " + value);
         });
}

// Submits a score of 1, and needs no headline since the success message says enough.
void uploadScore() {
    tell(InvasionService::submitScore(1), "",
         [](int score) { Log::warning("submit score success, score: " + std::to_string(score)); });
}

}  // namespace

void DebugButtonController::onGui() {
    // Without the setting the name is "all", so the full panel shows and the small one stays away.
    if (!GameRun::instance()->debug() || engine::Settings::get("cheats", "all") != panelName()) return;
    constexpr float padding = 10;
    const Vector2 screen = engine::Device::current().screen;
    // Drawn for a screen of 257 × 456, and as large on every larger one.
    const float wide = screen.x / 257, high = screen.y / 456;
    // On a screen of 1028 × 1824 both factors are 4, so a button measures 320 × 104. On a screen
    // smaller than the drawn one it keeps 80 × 26, so that a finger still hits it.
    const Vector2 size{std::max(80.0f, wide * 80), std::max(26.0f, high * 26)};
    auto style = engine::Gui::style("button");
    const float fontSize = std::round(wide * 12);
    style.colour = {1, 1, 1, 1};
    // Whole buttons only: 1028 / 320 gives 3 columns. Button 4 then stands in column 1 of row 1,
    // at 330, 104.
    const int columns = static_cast<int>(screen.x) / static_cast<int>(size.x);
    for (int i = 0; debugMode_ && i < static_cast<int>(topMidButtons_.size()); ++i) {
        const Vector2 place{size.x * static_cast<float>(i % columns) + padding,
                            size.y * static_cast<float>(i / columns)};
        const auto& [functionName, action] = topMidButtons_[static_cast<std::size_t>(i)];
        // Long names shrink to fit their button. With a width of 320, the 21 characters of "Add
        // non-awaken towers" get 1.7 × 320 / 21, about 26, in place of 48.
        style.fontSize = std::min(fontSize, 1.7f * size.x / static_cast<float>(functionName.size()));
        if (engine::Gui::button({place.x, place.y, size.x, size.y}, functionName, style)) action();
    }
    // The loop leaves the size of the last name in the style, so it is set back for the "D".
    style.fontSize = fontSize;
    const float side = std::max(27.0f, wide * 27), lift = std::max(35.0f, high * 35);
    // Drawn whether the grid is open or not, as it is the way to open it. A press shows its effect
    // at the next call, since the grid has been drawn by now.
    if (engine::Gui::button({screen.x - side - padding, screen.y - side - padding - lift, side, side}, "D", style))
        debugMode_ = !debugMode_;
}

// Runs once per component, so anything that may change has to be looked up inside an action. The
// empty braces given to addDragons mean no tier, and so every dragon.
std::vector<DebugButtonController::DebugButton> DebugButtonController::buttons() {
    return {{"+Soft Currency",
             [] {
                 add({Soft0, Soft1});
             }},
            {"Reset Soft",
             [] {
                 reset({Soft0, Soft1});
             }},
            {"+Hard Currency", [] { add({HardCurrency}); }},
            {"Reset Hard", [] { reset({HardCurrency}); }},
            {"+I.Token", [] { add({InvasionToken}); }},
            {"Reset I.Token", [] { reset({InvasionToken}); }},
            {"Add boost",
             [] {
                 addBoosts({2, 5, 10}, 5);
             }},
            {"Add Instant Cash", [] { InventoryController::dispatchReward("InstantCash(60,1)"); }},
            {"Add non-awaken towers", [] { addDragons(Awaken::Awaken0); }},
            {"All towers", [] { addDragons({}); }},
            {"Add Souls", addSouls},
            {"Add 100 Wild Souls", addWildSouls},
            {"Drop TV", [] { TVDropController::instance()->dropTV(); }},
            {"AFK", [] { GameRun::instance()->idleTimer = 1; }},
            {"Clear Purchase", [] { ShopController::instance()->clearPurchaseRecord(); }},
            {"RESET", [] { DevStateMachine::instance()->goToState(HoardkeepState::ResetUser); }},
            {"Add Chest", addChests},
            {"New Invasion", startInvasion},
            {"Invasion Info", tellInvasion},
            {"upload score", uploadScore}};
}

// The last button disables the component itself, which takes the "D" away too; no button of this
// panel brings it back.
std::vector<DebugButtonController::DebugButton> DevsDebugButtonController::buttons() {
    // Makes an action that remembers which bars to show. The shell service is fetched only at the
    // press, so it needn't exist yet when the list is built.
    const auto showMenu = [](MenuUIType bars) { return [bars] { Service<IShellService>::get().showMenu(bars); }; };
    return {{"Cash",
             [] {
                 add({Soft0, Soft1});
             }},
            {"Super Cash", [] { add({HardCurrency}); }},
            {"Clear Cash",
             [] {
                 reset({Soft0, Soft1, HardCurrency});
             }},
            {"All Characters", addCharacters},
            {"UI Off", showMenu(MenuUIType::None)},
            {"UI On", showMenu(MenuUIType::All)},
            {"add boost",
             [] {
                 addBoosts({2, 5, 10, 50}, 1);
             }},
            {"Hide Debug", [this] { setEnabled(false); }}};
}

}  // namespace Kelmar::inline Hoardkeep
