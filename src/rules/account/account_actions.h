#pragma once

#include "futures/future.h"
#include "online/sign_in.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// What a player does with the account by hand. One thing at a time, and meanwhile automatic saves stay on the device.
// Whatever goes wrong is shown, and the game is then the one it was.
class AccountActions {
public:
    // The game becomes the one that lies in the cloud, if the player still wants it when both are side by side.
    static void loadFromCloud();
    static void saveToCloud();
    // Signs in at the platform and ties it to the account. When the player has another game there, the two are side by
    // side again: this one takes the platform over, or that one becomes the game, with its account.
    static void linkPlatform(UserPlatform platform);
};

}  // namespace Kelmar::inline Hoardkeep
