// The last stretch of the road: carriers between the warehouse and the bank, and what the bank's manager changes.

#include "engine/script.h"
#include "rules/tower/adjusted_level_info.h"
#include "tests/game/tower_fixture.h"

using namespace Kelmar;

namespace {

// The tests work on the bank of world "1". Money is put straight into the warehouse, and from
// there carriers first reserve it, then transport it, then add it to the balance. A coin is
// therefore in the warehouse, with a carrier or in the balance, and the tests add these up.
class Carriers : public Tower {
protected:
    static DeliveryController& delivery() { return tower().deliveryController(); }
    static std::vector<engine::Link<TransporterController>> carriers() {
        return delivery().object().getAllInChildren<TransporterController>();
    }
    // Takes the money through the same three records as a real ride: made on floor 1, loaded
    // there, unloaded at the top. The order matters, as each step moves what the one before has
    // put down.
    static void fill(const BigInt& money) {
        profile().floorGenerateMoney("1", 1, money);
        profile().elevatorLoadedFloorMoney("1", 1, money);
        profile().elevatorOffloadedMoney("1", money);
    }
    // `levels` is how many levels to add, not the level to reach. The price is given to the player
    // first, so the upgrade does not depend on what he has earned.
    static void levelUpBank(int levels) {
        profile().addMoney(CurrencyType::Soft0, profile().getBankLevelUpCost("1", levels));
        ASSERT_FALSE(profile().levelUpBank("1", levels).hasException());
    }
    // Searches upwards from level 1, so it ends only if some level has that many carriers. Callers
    // subtract 1 because the bank already stands at level 1.
    static int firstLevelWith(int transporters) {
        int level = 1;
        while (AdjustedBankLevelInfo::get("1", level)->transporter < transporters) ++level;
        return level;
    }
};

}  // namespace

TEST_F(Carriers, BringEveryCoinWhereverTheirWorldIsLeft) {
    levelUpBank(firstLevelWith(3) - 1);
    ASSERT_EQ(carriers().size(), 3u);
    // Forty full loads and one coin: the work outlasts the visits below, and the odd coin shows
    // whether a load that is not full gets lost.
    const BigInt before = balance(), all = delivery().maxLoad() * 40 + 1;
    fill(all);
    std::set<std::pair<bool, bool>> stations;  // somebody has reserved, somebody carries
    // Stays of 0, 0.7, 1.4 and so on up to 9.8 seconds, so the world is left at ever different
    // points of a carrier's way.
    for (float seconds = 0; seconds < 10; seconds += 0.7f) {
        play(seconds);
        stations.emplace(elevator()->warehouseMoneyHold > 0, elevator()->warehouseMoneyTransporting > 0);
        travel("2");
        // Once the world is left, nothing may remain reserved or on the way. It has to be back in
        // the warehouse or already in the balance, which the next line adds up.
        EXPECT_EQ(elevator()->warehouseMoneyHold + elevator()->warehouseMoneyTransporting, 0);
        EXPECT_EQ(balance() + elevator()->warehouseCurrentMoney, before + all);
        travel("1");
    }
    EXPECT_TRUE(engine::Engine::runUntil([&] { return balance() == before + all; }, 600));
    // Four combinations are possible. Fewer than three would mean that the stays missed the
    // moments this test is about.
    EXPECT_GE(stations.size(), 3u);
    EXPECT_FALSE(engine::Log::contains("Invalid"));
}

TEST_F(Carriers, ShareTheWayAndTheMoney) {
    levelUpBank(firstLevelWith(3) - 1);
    // Entering the world again puts the carriers at their starting places. With three of them
    // these are 0, 1/3 and 2/3 of the way from the bank to the warehouse.
    travel("1");
    const float way = (delivery().warehousePos() - delivery().bankPos()).x;
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR((carriers()[static_cast<std::size_t>(i)]->object().position() - delivery().bankPos()).x,
                    way * static_cast<float>(i) / 3, 0.2f);
    // The first one takes less than he could, and leaves nothing for the next.
    fill(delivery().maxLoad() - 1);
    ASSERT_TRUE(engine::Engine::runUntil([] { return elevator()->warehouseMoneyHold > 0; }));
    EXPECT_EQ(elevator()->warehouseMoneyHold, delivery().maxLoad() - 1);
    play(20);
    EXPECT_EQ(elevator()->warehouseCurrentMoney + elevator()->warehouseMoneyTransporting, 0);
}

TEST_F(Carriers, FollowTheirManagersSkillExactlyAsLongAsItRuns) {
    // The price without any manager, taken first because later calls may already include a
    // reduction.
    const BigInt price = profile().getBankLevelUpCost("1", 5);
    // Compares all four values at once. The factor is `value` for the given skill and 1 for the
    // other three, so a skill that changes something else as well is noticed too.
    const auto matches = [&](BankManagerSkillType skill, float value) {
        using enum BankManagerSkillType;
        const auto factor = [&](BankManagerSkillType type) { return type == skill ? value : 1; };
        const auto info = AdjustedBankLevelInfo::get(delivery().mapID(), 1);
        EXPECT_FLOAT_EQ(delivery().movingSpeed(), info->walkingSpeed * factor(walkingSpeed));
        EXPECT_EQ(delivery().maxLoad(), static_cast<BigInt>(info->loadPerTransporter * factor(loadExpansion)));
        EXPECT_FLOAT_EQ(delivery().secondsFor(1000),
                        static_cast<float>(1000 / (info->loadingSpeed * factor(loadingSpeed))));
        EXPECT_EQ(profile().getBankLevelUpCost("1", 5),
                  static_cast<BigInt>(price * BigIntFloat(factor(reduceUpgradeCost))));
    };
    for (const auto& info : BankManagerInfoManager::instance()->allValues()) {
        SCOPED_TRACE(info->id);
        const auto manager = InventoryController::instance()->addCharacterItem(info->id, CharacterType::BankManager);
        const Guid id = manager.value()->itemID;
        profile().setBankManager("1", id);
        const auto place = [](const char* object) { return engine::Script::find(object)->position(); };
        EXPECT_EQ(place("bank_manager"), place("BankManagerPlaceholder"));  // like the one before him
        // Having a manager changes nothing until his skill is used. After that the effect must
        // stop in world "2", be there again on return while the skill still runs, and end when his
        // place is emptied.
        matches(info->attribute, 1);
        EXPECT_FALSE(InventoryController::instance()->invokeCharacterSkill(id).hasException());
        matches(info->attribute, info->value);
        travel("2");
        matches(info->attribute, 1);
        travel("1");
        matches(info->attribute, info->value);
        // Also leaves the bank without a manager, so the next one in the loop starts from the
        // plain values.
        profile().setBankManager("1", {});
        matches(info->attribute, 1);
    }
}
