#pragma once

#include <set>

#include "core/process_wide.h"
#include "core/service.h"
#include "core/shared_bytes.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct CloudSave;
struct ProfileData;
struct StatisticDisplay;

enum class ConfirmOverwriteResponse { Cloud, Local, Cancel };
BOOST_DESCRIBE_ENUM(ConfirmOverwriteResponse, Cloud, Local, Cancel)

// Asks the player which of two saves shall live on. Without a screen nothing is decided.
class ISaveChoice : public Object {
public:
    virtual Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay& /*cloudRecord*/,
                                                          const StatisticDisplay& /*localRecord*/) {
        return Future<>::success(ConfirmOverwriteResponse::Cancel);
    }
};

// Decides between this game and the save of its account in the cloud. Somebody may play that on another device, too, so
// nothing is sent there before a look at what it would replace: the game's own saves, and those that the player has
// given up, may go. About any other the player is asked, and until they have chosen, the game stays on the device.
// It does one thing at a time; whatever is asked of it meanwhile waits.
class CloudSaves final : public Object {
public:
    static const Ref<CloudSaves>& instance() { return singleton<CloudSaves>(); }

    // When the game starts and whenever the player comes back: settles what lies there, or asks.
    Ref<Future<bool>> look();
    // Sends a save as it stands on the disk. False when it has to stay there.
    Ref<Future<bool>> upload(const SharedBytes& save);
    bool busy() const { return running_ && !running_->isCompleted() && !asked_; }

    // By the player's hand: the game goes up, whatever lies there; or it becomes the one that does, if they still want
    // that when both are side by side.
    Ref<Future<bool>> saveToCloud();
    Ref<Future<bool>> loadFromCloud();
    // No save on this device can be read: the player may go on with the cloud's. False without one.
    Ref<Future<bool>> replaceUnreadable();
    // Saves another game over the running one, and only then loads it. An error when that is still the one it was.
    Ref<Future<bool>> adopt(const CloudSave& cloud);

    // Puts a save from the cloud beside this game. Throws for one that can't be read.
    static Ref<Future<ConfirmOverwriteResponse>> inquire(const CloudSave& cloud);

    void saveAccountToLocal(ProfileData& profile) const;
    void loadAccountFromLocal(const ProfileData& profile);

private:
    using CloudData = Ref<const CloudSave>;  // none when nothing is there
    // Begins when all that came before it has ended; the second with what lies in the cloud.
    template <class Action>
    Ref<Future<bool>> next(Action action);
    template <class Action>
    Ref<Future<bool>> lookNext(Action action);
    bool isAsking() const { return asked_ && running_ && !running_->isCompleted(); }
    bool mayReplace(const CloudData& cloud) const;
    // All of these give true when the game is now the cloud's.
    Ref<Future<bool>> settle(const CloudData& cloud);  // the game goes on, whatever lies there
    Ref<Future<bool>> ask(const CloudData& cloud);
    Ref<Future<bool>> choose(const CloudData& cloud);
    Ref<Future<bool>> replaceGame(const CloudSave& cloud);

    std::set<std::size_t> settled_;  // fingerprints of what this game may replace; empty until the first look
    bool asked_ = false;             // the player has yet to answer, or has put it off until they come back
    bool damageTold_ = false;        // once a run is enough
    bool byHand_ = false;            // the next save may take the place of anything
    // Both are saved with the game. Whose save it is, as long as that isn't the active account's; and whether another
    // device plays on from it, so that only the player knows which of the two is worth more.
    std::string account_;
    bool inDoubt_ = false;
    Ref<Future<bool>> running_;
};

}  // namespace Kelmar::inline Hoardkeep
