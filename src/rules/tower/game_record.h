#pragma once

#include <boost/describe.hpp>
#include <string>

#include "core/guid.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The elevator or the bank of one world.
struct GameRecord {
    explicit GameRecord(std::string mapID = {}) : mapID(std::move(mapID)) {}

    std::string mapID;
    int level = 1;
    Guid characterID;  // the manager at work there
};
BOOST_DESCRIBE_STRUCT(GameRecord, (), (mapID, level, characterID))

}  // namespace Kelmar::inline Hoardkeep
