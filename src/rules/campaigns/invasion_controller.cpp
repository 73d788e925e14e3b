/*
 * Runs the invasion from the backend's schedule to the submitted score. A refresh loads the tables
 * and the schedule; a newer event settles the old regions, moves the player's wave, and fills the
 * region set anew. Damage isn't simulated but worked out from the time since a region was last
 * settled, so each change of dragons has to settle first. Once the last region is cleared the wave
 * is submitted, and the repeated damage task stops itself after that has worked. The event and the
 * regions are shared records that are replaced by changed copies, never edited in place.
 */
#include "rules/campaigns/invasion_controller.h"

#include <fmt/format.h>

#include <numeric>

#include "core/random.h"
#include "engine/log.h"
#include "observable/map/reconcile.h"
#include "online/synchronized_time.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/reward.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;

constexpr int highestWave = 255;  // the leaderboard has a byte for it

// A score of 300 becomes 255, and a negative one 0.
int toWave(int score) { return std::clamp(score, 0, highestWave); }

}  // namespace

bool InvasionController::isOpen = false;

InvasionController::InvasionController() {
    if (!isOpen) throw NotImplementedError("The invasion isn't open yet");
}

// The event

bool InvasionController::clearedWave() const {
    // Without the first check, an empty set would count as cleared, since 0 >= 0.
    return regionRecordSet_->count() > 0 && clearedRegionCountSeq->content() >= regionRecordSet_->count();
}

bool InvasionController::activeInvasion() const {
    return SynchronizedTime::isBetween(event()->startTime(), event()->expiryTime());
}

// Before the start of a valid event it counts to the start, during the event to its end, and then
// to 12 hours after the end. Two hours after the end that is -2 + 12 = 10 hours; past the 12 hours
// it turns negative.
TimeSpan InvasionController::getCountDownDate() const {
    const TimeSpan untilNext = TimeSpan::fromHours(12);  // after the end
    const Event event = this->event();
    const DateTime now = SynchronizedTime::now();
    if (now < event->startTime() && event->isValid()) return event->startTime() - now;
    return event->expiryTime() - now + (now < event->expiryTime() ? TimeSpan() : untilNext);
}

Ref<Future<bool>> InvasionController::refreshInvasionData() {
    // While the event runs the schedule isn't asked for again; the regions are only shown anew and
    // the tables fetched if they are missing.
    if (event()->isValid() && !invasionEnded()) {
        triggerRegionsUpdate();
        return fetchInfo()->map([](bool) { return false; });
    }
    // The tables come before the schedule, because follow needs them to cap the wave and to build
    // regions. What it throws is turned into a failed future.
    return fetchInfo()
        ->flatmap([](bool) { return InvasionService::getInvasionData(); })
        ->flatmap([this](const InvasionProtocol::GetInvasionResponse& schedule) {
            return Future<>::exceptionToFailure([&] { return follow(schedule); });
        });
}

// Yields false when both tables were already there and true when they have just been fetched, both
// with a single request.
Ref<Future<bool>> InvasionController::fetchInfo() {
    const auto& waves = InvasionMultiplierInfoManager::instance();
    const auto& regions = InvasionRegionInfoManager::instance();
    if (waves->isInitialized() && regions->isInitialized()) return Future<>::success(false);
    const std::string wavesKey = InvasionService::invasionMultiplierInfo(),
                      regionsKey = InvasionService::invasionRegionInfo();
    return ConcurrentExtension::tryMap(PlayFabController::instance()->getTitleData({wavesKey, regionsKey}),
                                       [=](const TorqPlayFab::Texts& texts) {
                                           waves->updateDictionaryWithJson(texts.at(wavesKey));
                                           regions->updateDictionaryWithJson(texts.at(regionsKey));
                                           return true;
                                       });
}

Ref<Future<bool>> InvasionController::follow(const InvasionProtocol::GetInvasionResponse& schedule) {
    // A later end alone isn't enough: the index has to be higher too, unless the current one is
    // still 0 or less. With index 4 here, a schedule of index 4 and a later end only moves the
    // dates and keeps the submitted mark.
    const bool newer = SynchronizedTime::parseUnixTimestamp(schedule.eventEndDate) > event()->expiryTime() &&
                       (event()->index <= 0 || event()->index < schedule.invasionIndex);
    if (!newer) {
        updateOnRefresh(schedule, false);
        return Future<>::success(false);
    }
    // The order matters. Damage is settled first, so that changeWave counts the regions as they
    // ended; only then are they cleared, and the empty set makes updateOnRefresh build the new
    // ones.
    return ConcurrentExtension::tryMap(allRegionDealMonsterDamage(), [this, schedule](const std::vector<bool>&) {
        changeWave();
        resetInvasion();
        updateOnRefresh(schedule, true);
        return true;
    });
}

// Judges the old event, so it needs the old regions still in place. Of 11 regions, 9 or fewer
// cleared cost a wave, 10 leave it as it is, and all 11 raise it. Wave 1 is never lowered, and an
// empty set changes nothing.
void InvasionController::changeWave() {
    constexpr int fewRegions = 9;
    if (regionRecordSet_->count() > 0 && event()->score > 1 && clearedRegionCountSeq->content() <= fewRegions) {
        Log::warning("score lowered");
        updateInvasionRecord([](InvasionRecord& record) { --record.score; });
    } else if (clearedWave()) {
        Log::warning("score increased");
        updateInvasionRecord([](InvasionRecord& record) {
            // Capped at the number of rows, as waveInfo has no row for a higher wave.
            record.score = toWave(std::min(record.score + 1, InvasionMultiplierInfoManager::instance()->count()));
        });
    }
}

void InvasionController::updateOnRefresh(const InvasionProtocol::GetInvasionResponse& schedule, bool resetSubmitted) {
    updateInvasionRecord([&](InvasionRecord& record) {
        record.index = schedule.invasionIndex;
        // Nobody can be further than the event itself: with index 3 the wave is at most 4.
        record.score = toWave(std::min(record.score, schedule.invasionIndex + 1));
        record.list = schedule.list;
        record.currentInvasionStartDate = SynchronizedTime::parseUnixTimestamp(schedule.eventStartDate);
        record.currentInvasionEndDate = SynchronizedTime::parseUnixTimestamp(schedule.eventEndDate);
        if (resetSubmitted) record.submitted = false;
    });
    // Regions are built only for an event that hasn't ended and has none yet, so a repeated
    // schedule doesn't undo the fight. The record has to be updated before, since the new regions
    // take their list and wave from it.
    regionRecordSet_->count() > 0 || invasionEnded() ? triggerRegionsUpdate() : generateNewInvasion();
}

const InvasionMultiplierInfo& InvasionController::waveInfo() const {
    // Waves count from 1 and rows from 0, so wave 1 reads row 0.
    return InvasionMultiplierInfoManager::instance()->get(event()->score - 1);
}

// The order of the event's list decides the kind of region: places 0 to 2 are heavy, 3 to 10
// small, and anything after that is ignored.
void InvasionController::generateNewInvasion() {
    Log::info("Generate New Regions Set From Invasion Record: Score " + toText(event()->score));
    const InvasionMultiplierInfo& wave = waveInfo();
    Log::info(toText(wave));
    std::vector<Region> regions;
    for (const int regionIndex : event()->list) {
        const int place = static_cast<int>(regions.size());
        if (place == HEAVY_INVASION_COUNT + SMALL_INVASION_COUNT) break;
        const auto state = place < HEAVY_INVASION_COUNT ? RegionState::HeavyInvasion : RegionState::SmallInvasion;
        regions.push_back(std::make_shared<RegionRecord>(regionIndex, state, wave));
        Log::info(toText(InvasionRegionInfoManager::instance()->get(regionIndex)));
        Log::info(toText(regions.back()));
    }
    // Only the old records know which dragons were sent, so these are called back before the
    // records go. Otherwise they would stay marked as placed in a region.
    callBackAll();
    Observable::replaceAll(regionRecordSet_, regions);
}

void InvasionController::resetInvasion() {
    Log::info("Clear Invasion Regions");
    callBackAll();
    regionRecordSet_->clear();
}

void InvasionController::updateInvasionRecord(const std::function<void(InvasionRecord&)>& updateAction) {
    const auto changed = std::make_shared<InvasionRecord>(*event());
    updateAction(*changed);
    invasionRecordSeq_->setContent(changed);
}

// The regions

std::vector<int> InvasionController::regionIndices() const {
    // A copy of the keys, so that callers can update the set while they loop.
    std::vector<int> indices;
    for (const auto& [regionIndex, region] : *regionRecordSet_) indices.push_back(regionIndex);
    return indices;
}

// Whoever watches them looks at the clock again.
void InvasionController::triggerRegionsUpdate() {
    for (const int regionIndex : regionIndices()) regionRecordSet_->update(regionIndex, [](RegionRecord&) {});
}

void InvasionController::regionSelectTower(int regionIndex, const std::vector<Ref<const DragonItem>>& dragonList) {
    // What the old dragons have done is settled with their own strength before the new ones take
    // over. This also replaces the record, so it is looked up only afterwards.
    dealEggDamage(regionIndex);
    const Region* region = regionRecordSet_->tryGetValue(regionIndex);
    if (!region) return Log::error("Updating Tower List for Inactive Invasion Region: " + toText(regionIndex));
    // Comes before the new dragons are placed: one that is sent again would otherwise end up with
    // no place.
    callBack(**region);
    std::vector<Guid> ids;
    // A dragon that can't be placed is left out of the region without failing the others.
    for (const auto& dragon : dragonList)
        if (!InventoryController::instance()->setPlace(dragon->itemID, Place::Region).hasException())
            ids.push_back(dragon->itemID);
    regionRecordSet_->update(regionIndex, [&ids](RegionRecord& record) { record.dragonList = ids; });
    updateTowers(regionIndex);
}

void InvasionController::callBack(const RegionRecord& region) {
    for (const Guid& dragon : region.dragonList) InventoryController::instance()->setPlace(dragon, Place::None);
}

void InvasionController::callBackAll() const {
    for (const auto& [regionIndex, region] : *regionRecordSet_) callBack(*region);
}

// Takes the recorded strength times the time since the last settlement off the eggs, and pays when
// nothing is left. Calling it often is harmless, as each stretch of time is counted once.
Ref<Future<bool>> InvasionController::dealEggDamage(int regionIndex) {
    if (isPreparation()) return Future<>::success(false);
    const Region* found = regionRecordSet_->tryGetValue(regionIndex);
    if (!found) {
        Log::error("Deal Damage on Inactive Invasion Region: " + toText(regionIndex));
        return Future<>::success(false);
    }
    const Region region = *found;
    // There is nothing left to fight, but a submission that failed before gets another try.
    if (region->cleared) return checkAndSubmitScore();
    // Time after the end of the event doesn't count.
    const DateTime settled = std::min(SynchronizedTime::now(), event()->expiryTime());
    if (settled <= region->lastUpdateTime) return Future<>::success(false);
    // Dragons may be sent during the preparation, but only the time from the start counts.
    const TimeSpan fought = settled - std::max(region->lastUpdateTime, event()->startTime());
    // With 1000 left and a strength of 20, 30 seconds take off 600 and leave 400. After 60 seconds
    // it would be -200, which clears the region and is stored as 0.
    const BigInt left = region->currentTotalEggHp - BigInt(region->totalDps * BigIntFloat(fought.totalSeconds()));
    const bool fighting = !region->totalDps.isZero() && region->currentTotalEggHp > 0;
    const bool cleared = fighting && left <= 0;
    // Paid once: the update below marks the region cleared, and later calls return before they get
    // here.
    if (cleared) giveClearRegionReward(*region);
    regionRecordSet_->update(regionIndex, [&](RegionRecord& record) {
        // Moves on even when nobody fights, so that idle time isn't credited to dragons sent
        // later.
        record.lastUpdateTime = settled;
        record.cleared = cleared;
        if (fighting) record.currentTotalEggHp = std::max(left, BigInt(0));
    });
    // The dragons may have grown stronger meanwhile, so strength and expected end are worked out
    // anew for the next stretch.
    if (fighting && !cleared) updateTowers(regionIndex);
    return checkAndSubmitScore();
}

void InvasionController::updateTowers(int regionIndex) {
    const Region region = regionRecordSet_->at(regionIndex);
    BigIntFloat totalDps;
    for (const Guid& dragon : region->dragonList)
        totalDps += InventoryController::instance()->dragonMap->at(dragon)->getDps();
    DateTime expectedClearTime = DateTime::maximum();
    if (totalDps > 0) {
        // Anything longer, like a region without dragons, keeps the maximum date. With 400 left
        // and a strength of 20 the end is 20 seconds away.
        const TimeSpan longest = TimeSpan::fromDays(100);
        const auto seconds = static_cast<float>(BigIntFloat(region->currentTotalEggHp) / totalDps);
        if (seconds <= longest.totalSeconds())
            expectedClearTime = SynchronizedTime::now() + TimeSpan::fromSeconds(seconds);
    }
    regionRecordSet_->update(regionIndex, [&](RegionRecord& record) {
        record.totalDps = totalDps;
        record.expectedClearTime = expectedClearTime;
    });
}

void InvasionController::giveClearRegionReward(const RegionRecord& region) const {
    // The amount follows the player's wave at this moment and the kind of region.
    RewardDispatcher::dispatch(RewardDispatcher::decodeReward(waveInfo().reward(region.state)));
}

// Does one of three things: stops the schedule once the score is submitted, tries the submission
// again if the wave is cleared, or settles region by region. With no regions the result is an
// empty list.
Ref<Future<std::vector<bool>>> InvasionController::allRegionDealMonsterDamage() {
    std::vector<Ref<Future<bool>>> results;
    if (event()->submitted)
        cancelDamageSchedule();
    else if (clearedWave())
        results.push_back(checkAndSubmitScore());
    else
        for (const int regionIndex : regionIndices()) results.push_back(dealEggDamage(regionIndex));
    return Future<>::sequence(results);
}

void InvasionController::restartDamageSchedule() {
    // Keeps a second call from leaving two schedules running.
    cancelDamageSchedule();
    scheduledDamageTask_ = SchedulerFactory::getScheduler()->addRepeatedFixTimeSchedule(
        1.5f, HP_CALCULATION_INTERVAL, [this] { allRegionDealMonsterDamage(); });
}

// The leaderboard

Ref<Future<bool>> InvasionController::checkAndSubmitScore() {
    if (!clearedWave() || event()->submitted) return Future<>::success(false);
    // The record is marked only when the backend has answered, so a failed submission is tried
    // again at the next settlement. The lower of the two scores wins: with 7 here and 5 returned,
    // the player goes on with 5.
    return ConcurrentExtension::tryMap(InvasionService::submitScore(toWave(event()->score)), [this](int returned) {
        refreshLeaderboard(true);
        updateInvasionRecord([returned](InvasionRecord& record) {
            Log::warning("now we are submitting score");
            Log::warning(fmt::format("local record score: {}, returned score: {}", record.score, returned));
            if (record.score > returned) Log::warning("rec.score > score");
            record.score = std::min(record.score, returned);
            record.submitted = true;
        });
        return true;
    });
}

void InvasionController::refreshLeaderboard(bool forceRefresh) {
    constexpr int players = 100;
    const DateTime now = WallClock::now();
    // The time is noted only when the entries arrive, so a failed request doesn't hold up the next
    // one.
    if (!forceRefresh && (now - lastRefreshLeaderboard_).totalMinutes() < RefreshLeaderboardInterval) return;
    InvasionService::getLeaderboardPopulations(players)->onSuccess([this](const TorqPlayFab::Leaderboard& entries) {
        std::vector<Pair<std::string, int>> best;
        for (const auto& entry : entries) best.push_back({entry.DisplayName, entry.StatValue});
        leaderboardSeq_->replaceWith(best);
        lastRefreshLeaderboard_ = WallClock::now();
    });
    InvasionService::getPlayerRanking()->onSuccess([this](const PlayFabLeaderboardEntry& own) {
        // PlayFab counts positions from 0, so the first player gets rank 1.
        userRank_->setContent({own.Position + 1, own.StatValue});
    });
}

// Events of the game's makers

void InvasionController::DEBUG_ManualGenNewInvasion(int waveIndex, DateTime timeToStart, float durationInMins) {
    updateInvasionRecord([&](InvasionRecord& record) {
        // One more than the index, so that waveInfo reads the row waveIndex.
        record.score = waveIndex + 1;
        record.index = waveIndex;
        record.currentInvasionStartDate = timeToStart;
        record.currentInvasionEndDate = timeToStart + TimeSpan::fromMinutes(durationInMins);
        record.submitted = false;
        record.list = DEBUG_RandomlyPickRegions();
    });
    generateNewInvasion();
}

void InvasionController::DEBUG_NextInvasion(DateTime timeToStart, float durationInMins) {
    Log::warning("DEBUG_NextInvasion calling");
    // Taking 1 off here and adding it again there keeps the player's wave: 4 becomes index 3 and
    // then 4 again.
    DEBUG_ManualGenNewInvasion(event()->score - 1, timeToStart, durationInMins);
}

std::vector<int> InvasionController::DEBUG_RandomlyPickRegions() {
    constexpr int regionsOfTheMap = 25;
    std::vector<int> regions(regionsOfTheMap);
    std::iota(regions.begin(), regions.end(), 0);
    // Shuffling 0 to 24 and keeping the first 11 gives no region twice, which matters because the
    // region set is keyed by this number.
    Random("invaded regions").shuffle(regions);
    regions.resize(HEAVY_INVASION_COUNT + SMALL_INVASION_COUNT);
    return regions;
}

}  // namespace Kelmar::inline Hoardkeep
