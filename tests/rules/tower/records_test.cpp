/*
 * Tests the records that make up a saved tower: when a timed state of a floor begins and ends, and
 * the exact text under which records are stored. The fixture stops the clock at a fixed moment, so
 * that start times can be set to lie exactly on a limit or one tick beside it. PayoutLevels, which
 * needs neither clock nor engine, is tested on its own at the end.
 */
#include "core/json.h"
#include "rules/items/inventory_item.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/floor_record.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

class Records : public RunningEngine {
protected:
    // `now` is declared further down, but members get their values before the constructor's body
    // runs, so it is ready here.
    Records() { WallClock::set(now); }
    template <class T>
    static std::string saved(const T& record) {
        return writeJson(record, saveRules());
    }
    template <class T>
    static T read(const std::string& saved) {
        T record;
        readJson(record, saved, saveRules());
        return record;
    }
    const DateTime now = DateTime::of(2024, 5, 1, 12);
    const TimeSpan hour = TimeSpan::fromHours(1), tick{1};
};

}  // namespace

TEST_F(Records, RocksAreGoneWhenTheirTimeIsOver) {
    // The limit counts as over: an hour's work begun exactly an hour ago is done. The earliest
    // possible date means "not begun" and has to be told apart, or a duration of zero would clear
    // the rocks at once, as it does in the last case.
    const std::tuple<DateTime, TimeSpan, bool> cases[] = {
        {DateTime::minimum(), {}, false},  // nobody has started
        {now - hour, hour + hour, false},
        {now - hour, hour, true},
        {now, {}, true},  // skipped
    };
    for (const auto& [start, duration, cleared] : cases) {
        FloorRecord floor("1", 10, true);
        floor.startUnblockTime = start;
        floor.unblockDuration = duration;
        EXPECT_EQ(floor.isUnblocked(), cleared) << duration.toString();
    }
    EXPECT_TRUE(FloorRecord("1", 1).isUnblocked());
}

TEST_F(Records, WhatRunsForAWhileEndsAtItsLastMoment) {
    FloorRecord floor;
    // The three answers turn at different moments. At the start time itself the floor is active
    // but not yet started; exactly one hour later it is no longer active, yet not ended either.
    // One tick more and it is ended.
    const auto state = [&] { return std::array{floor.isActive(), floor.isStarted(), floor.isEnded()}; };
    floor.unblockDuration = hour;
    floor.startUnblockTime = now;
    EXPECT_EQ(state(), (std::array{true, false, false}));
    floor.startUnblockTime = now - hour;
    EXPECT_EQ(state(), (std::array{false, true, false}));
    floor.startUnblockTime = now - hour - tick;
    EXPECT_EQ(state(), (std::array{false, true, true}));
    floor.startUnblockTime = now - hour - TimeSpan::fromSeconds(5);
    // The remaining time isn't held at zero but goes on below it.
    EXPECT_EQ(floor.remainingSeconds(), -5);
}

TEST_F(Records, AreSavedUnderTheirNames) {
    FloorRecord floor("2", 10, true);
    floor.currentMoney = BigInt("123456789012345678901234567890");
    floor.startUnblockTime = now;
    floor.unblockDuration = TimeSpan::fromSeconds(90);
    // Set on purpose although it is missing from the text below: this state isn't saved.
    floor.loadingMoney = true;
    const std::string text = saved(floor);
    // Saves are compared to the letter, so a renamed, moved or added field fails here before it
    // makes existing saves unreadable. Money is written as a string, since thirty digits fit no
    // ordinary number type. The start time counts ticks of 100 nanoseconds since the year 1:
    // 739006.5 days of 864000000000 ticks each.
    EXPECT_EQ(text, R"({"mapID":"2","row":10,"characterID":"00000000-0000-0000-0000-000000000000","status":2,)"
                    R"("currentMoney":"123456789012345678901234567890","startUnblockTime":638501616000000000,)"
                    R"("unblockDuration":"00:01:30","watchedVideo":false})");
    EXPECT_EQ(saved(read<FloorRecord>(text)), text);
    EXPECT_EQ(saved(ElevatorRecord("1")),
              R"({"mapID":"1","level":1,"characterID":"00000000-0000-0000-0000-000000000000","elevatorCurrentFloor":0,)"
              R"("elevatorCurrentMoney":"0","warehouseCurrentMoney":"0"})");
    EXPECT_TRUE(read<WorldRecord>(saved(WorldRecord("1"))).unlocked);
}

TEST(PayoutLevels, AreFoundFromAnyLevel) {
    std::vector<BaseUpgradeLevelInfoRow> rows;
    for (int level = 1; level <= 60; ++level) rows.push_back({level, 0, level == 10 || level == 25 || level == 50});
    const PayoutLevels payouts(rows);
    // The last payout may be the level itself, the next one lies strictly above, and 0 stands for
    // none: level 10 gives 10 and 25, level 50 gives 50 and 0.
    const std::tuple<int, int, int> cases[] = {{9, 0, 10}, {10, 10, 25}, {49, 25, 50}, {50, 50, 0}};
    for (const auto& [level, last, next] : cases) {
        EXPECT_EQ(payouts.getLastPayoutLevel(level), last);
        EXPECT_EQ(payouts.getNextPayoutLevel(level), next);
    }
    // The lower end is left out and the upper one included, so a rise from 10 to 50 doesn't count
    // level 10 again. A range turned round is empty.
    EXPECT_EQ(payouts.getAllPayoutLevelWithinRange(10, 50), (std::vector<int>{25, 50}));
    EXPECT_TRUE(payouts.getAllPayoutLevelWithinRange(50, 10).empty());
}
