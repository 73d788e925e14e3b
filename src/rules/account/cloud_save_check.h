#pragma once

#include "core/service.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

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

// A look at the cloud when the game starts, and whenever the player comes back, since somebody may have played on
// elsewhere. When more has been played of the save there than of this device's, the player chooses, and one that can't
// be read they may replace. Only then, or when there is nothing to lose, do automatic saves go to the cloud.
class CloudSaveCheck {
public:
    // True when the game is now the cloud's, false when it has stayed.
    static Ref<Future<bool>> run();
    // For an absence that ended at a bad moment: the next automatic save does it.
    static void runLater();
    // Once more, if the last look has failed or came at a bad moment.
    static void retry();
    // No save on this device can be read: the player may go on with the cloud's. False without one.
    static Ref<Future<bool>> replaceUnreadable();
    // Saves `data` over the running game, and only then loads it. True, or an error for the player when the game is
    // still the one it was.
    static Ref<Future<bool>> adopt(const ProfileData& data);
};

}  // namespace Kelmar::inline Hoardkeep
