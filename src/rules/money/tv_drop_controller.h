#pragma once

#include "core/process_wide.h"
#include "core/random.h"
#include "core/scheduling/scheduler.h"
#include "observable/map/keyed_set.h"
#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A world's television, and the boost that its film is good for.
struct TVRecord {
    std::string mapID;
    bool hasTV = false;
    int boostMultiplier = 0, boostDuration = 0;  // seconds
    Moment endTime = Moment::planned();

    void rerollBoostRewardString(Random& rng);
    bool operator==(const TVRecord&) const = default;
};

// Every ten minutes of play a television comes to every world and stays for eight. Whoever watches it takes a boost
// home. Nothing of it is saved.
class TVDropController final : public Object {
public:
    TVDropController();
    static const Ref<TVDropController>& instance() { return singleton<TVDropController>(); }

    void initAfterLoad();
    void dropTV();  // now
    void reset();   // takes all of them away; the next ones come in ten minutes
    void updateTVRecord(const std::string& mapID, const Procedure<TVRecord&>& change);
    // After a minute and a half the player begins anew, without a television.
    void checkNewSession(TimeSpan away);
    // The first film ever is always good for the same boost.
    void watchedAdAndGiveBoost(const std::string& mapID);

private:
    void restartTimer();
    void updateAll(const Procedure<TVRecord&>& change);

    Random rng_{"television"};
    const Ref<KeyedSet<std::string, TVRecord>> tvSet_ = make<KeyedSet<std::string, TVRecord>>(&TVRecord::mapID);
    TaskCancelAction scheduledAction_;

public:
    const Ref<Map<std::string, TVRecord>> tvMap = tvSet_;
};

}  // namespace Kelmar::inline Hoardkeep
