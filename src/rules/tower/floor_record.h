#pragma once

#include "core/big_int.h"
#include "core/guid.h"
#include "core/pair.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

enum class FloorStatus { Normal, Locked, Blocked };
BOOST_DESCRIBE_ENUM(FloorStatus, Normal, Locked, Blocked)

// One floor of a tower. A blocked floor has to be cleared of its rocks before it can be bought; a normal one works.
struct FloorRecord : ITimed {
    explicit FloorRecord(std::string mapID = {}, int row = 0, bool blocked = false)
        : mapID(std::move(mapID)), row(row), status(blocked ? FloorStatus::Blocked : FloorStatus::Locked) {}
    StringIntPair key() const { return {mapID, row}; }
    // The time of the clearing.
    DateTime startTime() const override { return startUnblockTime; }
    DateTime expiryTime() const override { return startUnblockTime + unblockDuration; }
    bool isUnblocked() const;  // there are no rocks, or they have been cleared

    std::string mapID;
    int row;           // 1 is at the top
    Guid characterID;  // the dragon at work there
    FloorStatus status;
    BigInt currentMoney;  // waits for the elevator
    Moment startUnblockTime;
    TimeSpan unblockDuration;
    bool watchedVideo = false;  // the clearing was cut short, which works once

    // Not saved
    bool loadingMoney = false;  // the elevator is taking the money right now
};
BOOST_DESCRIBE_STRUCT(FloorRecord, (),
                      (mapID, row, characterID, status, currentMoney, startUnblockTime, unblockDuration, watchedVideo))

}  // namespace Kelmar::inline Hoardkeep
