#pragma once

#include "core/scheduling/scheduler.h"
#include "observable/map/keyed_set.h"
#include "observable/seq/operators.h"
#include "rules/campaigns/invasion_record.h"
#include "rules/campaigns/invasion_service.h"

namespace Kelmar::inline Hoardkeep {

struct DragonItem;

// The weekly invasion: eggs occupy regions of the world, and the player's dragons break them by day and night. Nothing
// of it is saved; the backend tells of the event again after each start.
//
// It isn't open to players yet: whoever asks for the instance gets an error until `isOpen` is set.
class InvasionController final : public Object {
public:
    static constexpr float HP_CALCULATION_INTERVAL = 30;      // seconds
    static constexpr double RefreshLeaderboardInterval = 20;  // minutes
    static constexpr int HEAVY_INVASION_COUNT = 3, SMALL_INVASION_COUNT = 8;

    static bool isOpen;

    InvasionController();
    static const Ref<InvasionController>& instance() { return singleton<InvasionController>(); }

    // The event

    bool clearedWave() const;  // nothing is left of any region
    bool activeInvasion() const;
    bool isPreparation() const { return !event()->isStarted(); }
    bool invasionEnded() const { return event()->isEnded(); }
    TimeSpan getCountDownDate() const;  // until its start, its end or the time to look for the next one
    // True when a newer event has taken the place of this one. The wave goes up or down with what was cleared.
    Ref<Future<bool>> refreshInvasionData();
    // The row of the player's wave.
    const InvasionMultiplierInfo& waveInfo() const;

    // The regions

    // Sends these dragons and calls back all others.
    void regionSelectTower(int regionIndex, const std::vector<Ref<const DragonItem>>& dragonList);
    // Settles what the dragons have done up to now. A region without eggs pays at once.
    Ref<Future<bool>> dealEggDamage(int regionIndex);
    Ref<Future<std::vector<bool>>> allRegionDealMonsterDamage();
    void restartDamageSchedule();  // does so again and again, until the wave is known to the backend
    void cancelDamageSchedule() { scheduledDamageTask_.dispatch(); }
    static int getRewardMultiplier() { return 1; }

    // The backend is asked at most every 20 minutes, unless forced.
    void refreshLeaderboard(bool forceRefresh);

    // For whoever makes the game: an event that the backend knows nothing of, on the wave with that index or on the
    // player's own, in regions drawn from the whole map.
    void DEBUG_ManualGenNewInvasion(int waveIndex, DateTime timeToStart, float durationInMins);
    void DEBUG_NextInvasion(DateTime timeToStart, float durationInMins);
    static std::vector<int> DEBUG_RandomlyPickRegions();

private:
    using Region = Ref<const RegionRecord>;
    using Event = Ref<const InvasionRecord>;

    Event event() const { return invasionRecordSeq_->content(); }
    void updateInvasionRecord(const std::function<void(InvasionRecord&)>& updateAction);
    std::vector<int> regionIndices() const;
    void triggerRegionsUpdate();

    static Ref<Future<bool>> fetchInfo();
    Ref<Future<bool>> follow(const InvasionProtocol::GetInvasionResponse& schedule);
    void updateOnRefresh(const InvasionProtocol::GetInvasionResponse& schedule, bool resetSubmitted);
    void changeWave();
    void generateNewInvasion();
    void resetInvasion();
    Ref<Future<bool>> checkAndSubmitScore();

    static void callBack(const RegionRecord& region);  // its dragons
    void callBackAll() const;
    void updateTowers(int regionIndex);  // how strong they are, and when they will have won
    void giveClearRegionReward(const RegionRecord& region) const;

    const Ref<MutableSeq<Pair<std::string, int>>> leaderboardSeq_ = make<MutableSeq<Pair<std::string, int>>>();
    const Ref<MutableSingleSeq<Pair<int, int>>> userRank_ = make<MutableSingleSeq<Pair<int, int>>>(Pair{-1, 1});
    const Ref<MutableSingleSeq<Event>> invasionRecordSeq_ =
        make<MutableSingleSeq<Event>>(std::make_shared<InvasionRecord>());
    const Ref<KeyedSet<int, Region>> regionRecordSet_ = make<KeyedSet<int, Region>>(&RegionRecord::regionIndex);
    TaskCancelAction scheduledDamageTask_;
    DateTime lastRefreshLeaderboard_ = DateTime::minimum();  // by the device's own clock

public:
    const Ref<Seq<Pair<std::string, int>>> leaderboardSeq = leaderboardSeq_;  // names and waves, the best one first
    const Ref<SingleSeq<Pair<int, int>>> userRank = userRank_;                // from 1, and the wave; -1 while unknown
    const Ref<SingleSeq<Event>> invasionRecordSeq = invasionRecordSeq_;
    const Ref<Map<int, Region>> regionRecordMap = regionRecordSet_;
    const Ref<SingleSeq<int>> clearedRegionCountSeq =
        Observable::countBy(regionRecordSet_->values(), [](const Region& region) { return region->cleared; });
};

}  // namespace Kelmar::inline Hoardkeep
