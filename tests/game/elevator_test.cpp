// The ride of the cage, and the camera beside it.

#include "game/tower/camera_controller.h"
#include "rules/tower/adjusted_level_info.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

namespace {

// Money goes from the pile on a floor into the cage, then to the warehouse. The tests put down
// known amounts and wait for a moment of the ride, rather than counting seconds.
class Elevator : public Tower {
protected:
    static ElevatorController& cage() { return tower().elevatorController(); }
    // Takes a plain function pointer, so the lambdas passed in cannot capture anything and reach
    // the game through the static helpers.
    static bool comes(bool (*when)()) { return engine::Engine::runUntil(when, 120); }
    static Guid giveManager(const std::string& id) {
        const auto manager = InventoryController::instance()->addCharacterItem(id, CharacterType::ElevatorManager);
        EXPECT_FALSE(manager.hasException());
        profile().setElevatorManager("1", manager.value()->itemID);
        return manager.value()->itemID;
    }
    // The first one with this skill.
    static Ref<const ElevatorManagerInfo> managerWith(ElevatorManagerSkillType skill) {
        for (const auto& info : ElevatorManagerInfoManager::instance()->allValues())
            if (info->attribute == skill) return info;
        return {};
    }
};

}  // namespace

TEST_F(Elevator, LoadsWhatFitsAndLeavesTheRestForTheNextRide) {
    openFloors(3);
    // Begins with the cage at the top. In the middle of a ride it could pass a floor before its
    // money is there.
    ASSERT_TRUE(comes([] { return elevator()->elevatorCurrentFloor == 0; }));
    const BigInt load = cage().currentMaxLoad();
    // With a load of 100 these are 60 and 70: the cage takes 60, then 40 of the 70, and leaves 30.
    // The expected values repeat the same divisions, so rounding cannot make them differ.
    profile().floorGenerateMoney("1", 1, load * 6 / 10);
    profile().floorGenerateMoney("1", 2, load * 7 / 10);
    profile().floorGenerateMoney("1", 3, 1);
    ASSERT_TRUE(comes([] { return elevator()->elevatorCurrentMoney == cage().currentMaxLoad(); }));
    EXPECT_EQ(pile(1), 0);
    EXPECT_EQ(pile(2), load * 6 / 10 + load * 7 / 10 - load);
    ASSERT_TRUE(comes([] { return elevator()->elevatorCurrentMoney == 0; }));
    // The cage was full after the second floor, so the single coin on the third has to wait for
    // the next ride.
    EXPECT_EQ(pile(3), 1);
    ASSERT_TRUE(comes([] { return pile(3) == 0; }));
    play(30);
    EXPECT_EQ(earned(), load * 6 / 10 + load * 7 / 10 + 1);
}

TEST_F(Elevator, TheCageStartsWhenTheDrillHasPassed) {
    const auto height = [] { return cage().object().position().y; };
    const float top = height();
    play(0.9f);  // the first floor was bought a moment ago
    EXPECT_EQ(height(), top);
    // 1.2 seconds have passed by now, so the start must lie between 0.9 and 1.2.
    play(0.3f);
    EXPECT_LT(height(), top);
}

TEST_F(Elevator, AManagersSkillWorksAgainAfterAChangeOfWorld) {
    const auto info = managerWith(ElevatorManagerSkillType::loadExpansion);
    ASSERT_TRUE(info);
    const BigInt load = cage().currentMaxLoad();
    const Guid manager = giveManager(info->id);
    // The manager alone adds nothing. The larger load comes with his skill, lasts through a change
    // of world and goes when his place is emptied.
    EXPECT_EQ(cage().currentMaxLoad(), load);
    ASSERT_FALSE(InventoryController::instance()->invokeCharacterSkill(manager).hasException());
    const BigInt more = cage().currentMaxLoad();
    EXPECT_GT(more, load);
    travel("2");
    travel("1");
    EXPECT_EQ(cage().currentMaxLoad(), more);
    profile().setElevatorManager("1", {});
    EXPECT_EQ(cage().currentMaxLoad(), load);
}

TEST_F(Elevator, LeavingAWorldInTheMiddleOfALoadLosesNothing) {
    profile().floorGenerateMoney("1", 1, 15);
    // The flag is set while a load is under way, which is the moment at which leaving could lose
    // money or count it twice.
    ASSERT_TRUE(comes([] { return profile().getFloorRecord("1", 1)->loadingMoney; }));
    travel("2");
    travel("1");
    // The interrupted load is called off and the 15 are still whole. The last line makes sure that
    // loading starts again and the flag does not block it.
    EXPECT_FALSE(profile().getFloorRecord("1", 1)->loadingMoney);
    EXPECT_EQ(earned(), 15);
    EXPECT_TRUE(comes([] { return pile() == 0; }));
}

TEST_F(Elevator, TheCameraFollowsDragsWheelAndArrows) {
    using Event = engine::Input::Event;
    openFloors(5);
    play(1);
    const auto& camera = *CameraController::instance();
    const auto height = [&] { return camera.cam()->object().position().y; };
    const float top = height();
    // Leaves the finger on the screen. The short plays let each event be handled in its own frame,
    // as a drag needs a place to start from.
    const auto drag = [](float from, float to) {
        engine::Input::push({Event::Kind::Down, {270, from}});
        play(0.02f);
        engine::Input::push({Event::Kind::Move, {270, to}});
        play(0.02f);
    };
    drag(240, 720);
    // 480 pixels move the camera 4.68 units, which is 0.00975 for each pixel.
    EXPECT_NEAR(std::abs(height() - top), 4.68f, 0.01f);
    play(0.1f);  // a hand that rests stops the tower
    engine::Input::push({Event::Kind::Up, {270, 720}});
    const float held = height();
    play(1);
    EXPECT_FLOAT_EQ(height(), held);

    CameraController::instance()->goToTop();
    play(2);
    EXPECT_FLOAT_EQ(height(), top);
    // The wheel makes the camera glide: it has moved after 0.1 seconds, goes further during the
    // next second and then rests.
    engine::Input::push({Event::Kind::Wheel, {0, -1}});
    play(0.1f);
    const float gliding = height();
    EXPECT_LT(gliding, top);
    play(1);
    const float rested = height();
    EXPECT_LT(rested, gliding);
    play(1);
    EXPECT_FLOAT_EQ(height(), rested);

    CameraController::instance()->goToBottom();
    play(2);
    // The lowest position follows from the fifth floor, the last one opened, so it shifts with the
    // number of floors.
    EXPECT_FLOAT_EQ(height(), 8.55f + tower().getFloorTransformPos(5).y - 7.8f);
}
