// A bounty fight when something comes in between.

#include "game/campaigns/bounty_combat_controller.h"
#include "game/campaigns/bounty_combat_states.h"
#include "game/items/confirm_receive_inventory_popup_ui_panel.h"
#include "rules/goals/daily_limit_controller.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

namespace {

// Fights are reached through the state machine: send() pays a ticket and enters the initialization
// state, and begin() waits until there is an enemy to hit. The tests then cut in with a kill, a
// pause or another state. Results arrive in `ends` through the registration below, so its length
// shows whether a fight was reported twice or not at all.
class BountyFight : public Tower {
protected:
    // Returns as soon as the state is entered; the arena and the enemy may come later, so callers
    // run the engine until what they need is there. The ticket is spent before the fight is known
    // to be possible, which is why the tests on tickets count them before calling this.
    void send(const std::string& dragon) {
        const auto added = InventoryController::instance()->addCharacterItem(dragon, CharacterType::Dragon).value();
        EXPECT_FALSE(BountyMissionController::instance()->useTicket().hasException());
        const std::vector<Ref<const DragonItem>> chosen{as<const DragonItem>(added)};
        go(State::BountyCombatInitialization, make<BountyCombatInitializationStateParam>(chosen, Difficulty::easy));
    }
    // Until the enemy has come in.
    void begin() {
        send("sproddle");
        // A failed ASSERT here leaves begin() but not the test that called it, so later failures
        // in the same test may only follow from this one.
        ASSERT_TRUE(engine::Engine::runUntil([] { return arena() && !arena()->gameOver() && enemy(); }));
        play(1.5f);
    }
    static void go(State state, const Ref<StateParam>& param = {}) {
        DevStateMachine::instance()->goToState(state, param);
    }
    static const engine::Link<BountyCombatController>& arena() { return BountyCombatController::instance(); }
    // Looked up anew at each call, so the same helper serves a second fight after the first arena
    // was left.
    static engine::Link<BountyEggController> enemy() { return arena()->object().getInChildren<BountyEggController>(); }
    static int tickets() {
        return DailyLimitController::instance()->dailyLimitMap->at(DailyLimitType::BountyMission_tickets);
    }

    std::vector<bool> ends;  // of fights, whether they were won
    // Declared after `ends` and therefore destroyed before it, as the callback writes into that
    // vector.
    Ref<Registration> hearing = BountyMissionController::instance()->onCompleteBountyMission.register_(
        [this](bool won) { ends.push_back(won); });
};

}  // namespace

TEST_F(BountyFight, TimeCannotRunOutOnceTheEnemyIsDead) {
    begin();
    enemy()->instantKill();
    // Time runs out between the death and the report of the win. Nothing may be reported yet, and
    // four seconds later there must be one win and no defeat.
    arena()->handleGameOver();
    EXPECT_TRUE(ends.empty());
    play(4);
    EXPECT_EQ(ends, std::vector{true});
    // With the win already reported, neither a second end of time nor leaving the arena may add
    // another entry.
    arena()->handleGameOver();
    go(State::UI_WorldMap);
    EXPECT_EQ(ends, std::vector{true});
}

TEST_F(BountyFight, WhoeverLeavesAfterTheLastBlowIsPaid) {
    begin();
    enemy()->instantKill();
    // Leaving straight after the kill must report the win at once, without the seconds that the
    // first test waits.
    go(State::UI_WorldMap);
    EXPECT_EQ(ends, std::vector{true});
    begin();
    go(State::UI_WorldMap);
    EXPECT_EQ(ends, std::vector{true});  // this one was only given up
}

TEST_F(BountyFight, AnOutlawWhoComesBackIsWholeAgain) {
    begin();
    enemy()->instantKill();
    EXPECT_TRUE(tower().object().getInChildren<EggDamageController>()) << "the arena's camera shows blows, too";
    play(1);
    // The first fight has to leave visible traces, flying shells and a lost part of the health
    // bar. Without the two checks before leaving, the checks after coming back would prove
    // nothing.
    const auto shellFlies = [] {
        const auto shells = enemy()->object().getAllInChildren<engine::Particles>();
        return std::ranges::any_of(shells, [](const auto& shell) { return shell->flying(); });
    };
    const auto lost = [] { return enemy()->object().find("hpbar/lost")->get<engine::SpriteRenderer>()->size().x; };
    EXPECT_TRUE(shellFlies());
    EXPECT_GT(lost(), 0);
    go(State::UI_WorldMap);
    play(1);
    // Not begin(), because its further 1.5 seconds would hide what the enemy looks like on
    // arrival.
    send("sproddle");
    ASSERT_TRUE(engine::Engine::runUntil([] { return arena() && !arena()->gameOver() && enemy(); }));
    EXPECT_FALSE(shellFlies());
    EXPECT_EQ(lost(), 0);
}

TEST_F(BountyFight, WhoeverIsElsewhereAfterHisRewardsStaysThere) {
    begin();
    enemy()->instantKill();
    play(4);
    const auto& screen = BountyMissionCombatUIPanel::instance();
    // Calls what the template binds to a left click on the close button, with empty arguments, and
    // so opens the rewards as a click would.
    screen->read<OnElementCallback>("ani_victory.closeButton." + std::string(BinderProperty::leftClickCBProperty))({},
                                                                                                                   {});
    const auto& rewards = ConfirmReceiveInventoryPopupUIPanel::instance();
    EXPECT_TRUE(rewards->enabled());
    go(State::UI_Expedition);  // the player was away for so long that the game goes somewhere else
    // Closing the rewards normally leads on from the fight. Here the state has already changed,
    // and the late closing must not pull the player out of it.
    rewards->cleanUpAndHide();
    EXPECT_EQ(current(), State::UI_Expedition);
}

TEST_F(BountyFight, NobodyIsHurtWhileThePlayerIsAsked) {
    begin();
    ASSERT_TRUE(engine::Engine::runUntil([] { return enemy()->currentHP() < enemy()->currentMaxHP(); }));
    play(0.9f);  // the next blow is under way
    arena()->setPaused(true);
    // Read after the pause has begun, so a blow that landed just before it does not count. The one
    // under way must wait through three paused seconds and fall within three seconds of going on.
    const BigInt left = enemy()->currentHP();
    play(3);
    EXPECT_EQ(enemy()->currentHP(), left);
    arena()->setPaused(false);
    play(3);
    EXPECT_LT(enemy()->currentHP(), left);
}

TEST_F(BountyFight, WhoeverGetsNoFightHasHisTicketBack) {
    // A copy that differs from sproddle in nothing but its id and model path, so the path is what
    // keeps the fight from starting. The original entry stays as it is for the fights further
    // down.
    const auto ghost = std::make_shared<DragonInfo>(*DragonInfoManager::instance()->get("sproddle"));
    ghost->id = "ghost";
    ghost->modelPath = "Characters/Dragon/ghost";
    DragonInfoManager::instance()->add(ghost);
    const int before = tickets();
    send("ghost");
    EXPECT_TRUE(engine::Engine::runUntil([] { return current() == State::UI_BountyMission; }));
    EXPECT_EQ(tickets(), before);

    // The second way to get no fight: the player leaves while it is still being prepared. The two
    // seconds give a late preparation time to drag him back into the arena, which must not happen.
    send("humbly");
    go(State::UI_WorldMap);  // before everything is there
    play(2);
    EXPECT_EQ(current(), State::UI_WorldMap);
    EXPECT_EQ(tickets(), before);
    // An ordinary fight afterwards still costs exactly one ticket, so giving back has not made
    // fights free.
    begin();
    EXPECT_EQ(current(), State::BountyCombat);
    EXPECT_EQ(tickets(), before - 1);
}

TEST_F(BountyFight, AllTicketsOfALongSleepAreThere) {
    const int before = tickets();
    go(State::UI_BountyMission);
    for (int i = 0; i < 2; ++i) BountyMissionController::instance()->useTicket();
    play(0.5f);
    EXPECT_EQ(tickets(), before - 2);
    // The clock jumps in one step, so both tickets have to come back in the half second that
    // follows, not one per update with a wait between.
    WallClock::advance(TimeSpan::fromMinutes(150));
    play(0.5f);
    EXPECT_EQ(tickets(), before);
}
