#include "rules/money/tv_drop_controller.h"

#include "rules/items/reward.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr float TVCheckInterval = 600;  // seconds
constexpr int SameSessionOffFocusTimeInSecond = 90;
const TimeSpan TVIconExistTime = TimeSpan::fromMinutes(8);

}  // namespace

void TVRecord::rerollBoostRewardString(Random& rng) {
    const double multiplier = rng.unit();
    boostMultiplier = multiplier <= 0.7 ? 5 : multiplier <= 0.99 ? 10 : 50;
    boostDuration = rng.unit() <= 0.8 ? 60 : 600;
}

TVDropController::TVDropController() {
    for (const auto& world : WorldInfoManager::instance()->allValues()) tvSet_->add({world->worldID});
}

void TVDropController::initAfterLoad() {
    updateAll([this](TVRecord& record) {
        record = {record.mapID};
        record.rerollBoostRewardString(rng_);
    });
    restartTimer();
}

void TVDropController::restartTimer() {
    scheduledAction_.dispatch();
    scheduledAction_ = SchedulerFactory::getScheduler()->addRepeatedFrameTimeSchedule(TVCheckInterval, TVCheckInterval,
                                                                                      [this] { dropTV(); });
}

void TVDropController::dropTV() {
    const DateTime endTime = SynchronizedTime::now() + TVIconExistTime;
    updateAll([&](TVRecord& record) {
        record.hasTV = true;
        record.endTime = endTime;
        record.rerollBoostRewardString(rng_);
    });
}

void TVDropController::reset() {
    updateAll([](TVRecord& record) { record.hasTV = false; });
    restartTimer();
}

void TVDropController::checkNewSession(TimeSpan away) {
    if (away.totalSeconds() >= SameSessionOffFocusTimeInSecond)
        reset();
    else if (!scheduledAction_)
        restartTimer();
}

void TVDropController::watchedAdAndGiveBoost(const std::string& mapID) {
    auto& statistics = *StatisticController::instance();
    const TVRecord& tv = tvSet_->at(mapID);
    const bool first = !statistics.getStatistic<bool>(StatisticController::TV_FIRST_BOOST_UNLOCKED);
    RewardDispatcher::dispatch(first ? make<BoostReward>(10, 60, 1)
                                     : make<BoostReward>(tv.boostMultiplier, tv.boostDuration, 1));
    if (first) statistics.setStatistic(StatisticController::TV_FIRST_BOOST_UNLOCKED, true);
    updateTVRecord(mapID, [](TVRecord& record) { record.hasTV = false; });
}

void TVDropController::updateTVRecord(const std::string& mapID, const Procedure<TVRecord&>& change) {
    tvSet_->update(mapID, [&](TVRecord& record) { change(record); });
}

void TVDropController::updateAll(const Procedure<TVRecord&>& change) {
    for (const auto& world : WorldInfoManager::instance()->allValues()) updateTVRecord(world->worldID, change);
}

}  // namespace Kelmar::inline Hoardkeep
