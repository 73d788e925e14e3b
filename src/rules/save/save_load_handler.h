#pragma once

#include "futures/future.h"
#include "rules/save/profile_data.h"
#include "rules/save/version_code.h"

namespace Kelmar::inline Hoardkeep {

// Writes the player's progress and reads it back. A request takes in the game's state on the main thread and is written
// on another one; what is to go to the cloud then waits for the next upload. Futures complete on the main thread: true
// when written (and uploaded), false when there was nothing to write or something newer took its place.
class SaveLoadHandler {
public:
    // Saves the game as it is now. While snapshots are closed there is no whole game to save, and nothing is written.
    static Ref<Future<bool>> requestSaveGame(bool saveToCloud);
    // Writes another save over this game's. From now on only that one counts: snapshots close until it has been loaded.
    static Ref<Future<bool>> requestSaveGame(ProfileData data, bool saveToCloud);
    // Drops the requests that wait; their futures succeed with false.
    static void clearSaveQueue();

    // Replaces the game's state by the saved one. Throws when there is none that this version can read; reset the game
    // first, or what it holds is mixed in.
    static void loadFromLocalData();
    static void resetAllData();
    static VersionCode version();  // of the save that was loaded last

    static std::string encodeSaveData(const ProfileData& data);
    static ProfileData decodeSaveData(std::string_view text);  // an empty text is a new player's
};

}  // namespace Kelmar::inline Hoardkeep
