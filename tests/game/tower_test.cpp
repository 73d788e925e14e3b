// Eggs, dragons and floors at work.

#include "game/tower/battle_state.h"
#include "game/tower/dragon_controller.h"
#include "game/tower/egg_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/boosts.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

namespace {

class Floors : public Tower {
protected:
    // Searched anew at each call, because eggs come and go while the engine runs and an older list
    // would soon be out of date.
    static std::vector<engine::Link<EggController>> eggs() {
        return floor().object().getAllInChildren<EggController>();
    }
    // The front egg, once there is one that can be hit.
    static engine::Link<EggController> nextEgg() {
        EXPECT_TRUE(engine::Engine::runUntil([] { return floor().getFrontEgg() && floor().getFrontEgg()->isAlive(); }));
        return floor().getFrontEgg();
    }
    static int objects() {
        int count = 0;
        // A lambda can't call itself by name, so it is passed to itself. The return type is
        // written out because the inner call needs it before it could be deduced.
        const auto walk = [&](const auto& self, const engine::SceneObject& object) -> void {
            ++count;
            for (const auto& child : object.children()) self(self, *child);
        };
        for (const auto& object : engine::Scene::top()) walk(walk, *object);
        return count;
    }
};

}  // namespace

TEST_F(Floors, EggsFillARowAndTheNextOneBeginsWhenAllAreGone) {
    play(30);
    ASSERT_EQ(eggs().size(), 3u);
    for (std::size_t i = 0; i < 3; ++i)
        EXPECT_FLOAT_EQ(eggs()[i]->object().localPosition().x, 0.5f * static_cast<float>(i));
    eggs()[0]->instantKill();
    eggs()[1]->instantKill();
    // One egg of the row is left, so even ten seconds bring no new one. The next row begins only
    // after that egg has gone, too.
    play(10);
    EXPECT_EQ(eggs().size(), 1u);
    eggs()[0]->instantKill();
    play(15);
    EXPECT_EQ(eggs().size(), 3u);
}

TEST_F(Floors, AnEggPaysOnceWhateverHitsItAfterwards) {
    const auto egg = nextEgg();
    const BigInt health = egg->currentHP();
    // Takes all but one point, which the egg must survive.
    egg->dealDamage(BigInt(health - 1));
    EXPECT_TRUE(egg->isAlive());
    egg->dealDamage(health);  // more than is left
    const auto earnedAfter = [this](float seconds) {
        play(seconds);
        return earned();
    };
    EXPECT_EQ(earnedAfter(1.4f), 0);  // half a second of the blow, and one until it is dead
    egg->dealDamage(health);
    // 1.4 and 0.2 seconds make 1.6, just past the 1.5 after which the egg pays. The blow in
    // between hit a dying egg, and it may neither start the dying afresh nor put off the reward.
    const BigInt reward = earnedAfter(0.2f);
    EXPECT_GT(reward, 0);
    egg->instantKill();
    EXPECT_EQ(earnedAfter(2), reward);
    EXPECT_TRUE(egg->inPool() || egg != floor().getFrontEgg());
    egg->dealDamage(health);  // nobody gets hurt in the pool
    EXPECT_EQ(earnedAfter(2), reward);
}

TEST_F(Floors, ADragonWithoutAnEggIdlesOnAfterItWasHappy) {
    const auto dragon = InventoryController::instance()->addCharacterItem("humbly", CharacterType::Dragon);
    profile().setDragon("1", 1, dragon.value()->itemID);
    // Gives the dragon's figure time to appear before it is looked up.
    play(0.2f);
    const auto figure = floor().object().getInChildren<DragonController>()->animCtrl();
    const auto breath = [&] { return figure->placeOf("body").y.y; };
    floor().cheer();
    // Plays to just past the end of the happy animation. If nothing followed it, the body would
    // stand still and the two values read 0.4 seconds apart would be equal.
    play(figure->lengthOf("Happy") + 0.1f);
    const float before = breath();
    play(0.4f);
    EXPECT_NE(breath(), before);
    EXPECT_FALSE(floor().getFrontEgg());
}

// What a template shows under a name that its model doesn't know would stay empty for ever.
TEST_F(Floors, EveryPartOfTheTowerFindsItsModel) {
    const auto hire = [](const std::string& id, CharacterType type) {
        return InventoryController::instance()->addCharacterItem(id, type).value()->itemID;
    };
    // The dragon, both managers and a boost are in place before the parts are listed, so that the
    // check finds the tower with its staff.
    profile().setDragon("1", 1, hire("humbly", CharacterType::Dragon));
    profile().setBankManager("1",
                             hire(BankManagerInfoManager::instance()->allValues()[0]->id, CharacterType::BankManager));
    profile().setElevatorManager(
        "1", hire(ElevatorManagerInfoManager::instance()->allValues()[0]->id, CharacterType::ElevatorManager));
    Boosts::instance()->activateBoost(2, 60, BoostType::Normal);
    play(1);
    int parts = 0;
    for (const auto& part : tower().object().getAllInChildren<TorqStage::UI::TorqNamespaceScope>()) {
        ++parts;
        EXPECT_FALSE(part->getKeys().empty()) << part->object().path();
    }
    // Without this the test would also pass on a tower in which no part was found at all.
    EXPECT_GT(parts, 20);
}

TEST_F(Floors, EggsLeaveTheirShellAndTheirBarBehind) {
    const auto shells = [] { return tower().object().getAllInChildren<TowerProjectileController>().size(); };
    const auto bars = [] { return floor().object().getAllInChildren<EggHPBarController>().size(); };
    play(20);
    EXPECT_EQ(bars(), 1u);  // over the egg in front
    // An egg further back gets its bar with the first hit, even one of a single point.
    eggs()[1]->dealDamage(BigInt(1));
    EXPECT_EQ(bars(), 2u);
    EXPECT_GT(shells(), 0u);
    // The loop walks through the list made at its start, so eggs that change during the half
    // seconds don't disturb it. In a row of three, the first egg was broken 3 seconds before the
    // final checks and the last one 2 seconds before.
    for (const auto& egg : eggs()) {
        egg->instantKill();
        play(0.5f);
    }
    play(1.5f);
    EXPECT_EQ(eggs().size(), 2u);  // the first one has faded, and the next in front is broken, too
    EXPECT_EQ(bars(), 0u);
    EXPECT_EQ(shells(), 0u);
}

TEST_F(Floors, ALifeBarShowsNothingOfTheEggBefore) {
    const auto shown = [] { return floor().object().getInChildren<EggHPBarController>(); };
    nextEgg()->instantKill();
    // Keeps hold of the bar itself, to see later that the next egg is given the same one.
    const auto bar = shown();
    play(1);
    EXPECT_FALSE(shown());
    ASSERT_TRUE(engine::Engine::runUntil([&] { return bool(shown()); }));
    EXPECT_EQ(shown(), bar);
    // The bar was last used for an egg that lost everything at one blow. The part that shows the
    // loss must be back at width 0 before the next egg is hit.
    EXPECT_EQ(bar->object().find("hpbar/lost")->get<engine::SpriteRenderer>()->size().x, 0);
}

TEST_F(Floors, AFloorGoesOnWhenASkillChangesItsRowInTheMiddle) {
    DragonModifier many, quick;
    many.maxEggCountInc = 2;
    quick.eggRespawnTimeMultiplier = 0.1f;
    for (const DragonModifier& skill : {many, quick, DragonModifier()}) {
        // Two eggs of a row of three are gone when the skill changes, so the change falls into a
        // row already begun. The eight that follow lead across several rows, and nextEgg() fails
        // if the floor stops bringing eggs.
        for (int egg = 0; egg < 2; ++egg) nextEgg()->instantKill();
        floor().setModifier(skill);
        for (int egg = 0; egg < 8; ++egg) nextEgg()->instantKill();
    }
    floor().setModifier(many);
    for (int egg = 0; egg < 3; ++egg) nextEgg()->instantKill();  // the end of the row that was begun without it
    play(60);
    // The usual row of three and the two more from the skill.
    EXPECT_EQ(eggs().size(), 5u);
}

TEST_F(Floors, ADragonBreaksEggsAndItsSkillsReachTheFloor) {
    auto& inventory = *InventoryController::instance();
    const auto dragon = inventory.addCharacterItem("sproddle", CharacterType::Dragon);
    ASSERT_FALSE(dragon.hasException());
    profile().setDragon("1", 1, dragon.value()->itemID);
    play(60);
    EXPECT_GT(earned(), 0);
    const auto modifier = TowerModifiers::instance()->dragon({"1", 1});
    EXPECT_FALSE(inventory.invokeCharacterSkill(dragon.value()->itemID).hasException());
    // Kept as a value of its own, to compare with what the modifier holds after each journey.
    const DragonModifier skill = modifier->content();
    EXPECT_GT(skill.attackDamageMultiplier, 1);
    // The skill belongs to the dragon in world 1. It has no effect while the player is in world 2
    // and must be back unchanged on his return.
    for (const std::string world : {"2", "1"}) {
        travel(world);
        EXPECT_EQ(modifier->content(), world == "1" ? skill : DragonModifier());
    }
    // An empty id takes the dragon off the floor. Its skill ends at once, and ten seconds without
    // it earn nothing.
    profile().setDragon("1", 1, {});
    EXPECT_EQ(modifier->content(), DragonModifier());
    const BigInt before = earned();
    play(10);
    EXPECT_EQ(earned(), before);
}

TEST_F(Floors, WhoeverIsGoneLeavesAPlaceThatCanBeFilled) {
    const Guid dragon =
        InventoryController::instance()->addCharacterItem("humbly", CharacterType::Dragon).value()->itemID;
    // Puts an id to work that belongs to no dragon in the inventory, as if its owner had gone.
    profile().setDragon("1", 1, Guid::make());
    auto& states = *DevStateMachine::instance();
    states.goToState(State::UI_Overview);
    EXPECT_TRUE(engine::Engine::runUntil([] { return current() == State::UI_Overview; }));
    // The list names the dragon for the first floor. It has to replace the id that leads nowhere.
    states.goToState(State::Battle, make<BattleStateEquipAllSelectedParam>(Guid(), Guid(), std::vector<Guid>{dragon}));
    EXPECT_TRUE(engine::Engine::runUntil([] { return current() == State::Battle; }));
    EXPECT_EQ(profile().getFloorRecord("1", 1)->characterID, dragon);
}

TEST_F(Floors, AHundredChangesOfWorldLeaveNothingBehind) {
    const auto thereAndBack = [&] {
        for (const std::string world : {"2", "1"}) {
            travel(world);
            play(0.5f);
        }
    };
    // Two round trips and a pause come before the count, so that objects made once and then kept
    // are there already. After that, 49 round trips are 98 changes of world, and a single object
    // left over by each would show up as 98 more.
    thereAndBack();
    play(20);
    thereAndBack();
    const int before = objects();
    for (int i = 0; i < 49; ++i) thereAndBack();
    EXPECT_EQ(objects(), before);
}
