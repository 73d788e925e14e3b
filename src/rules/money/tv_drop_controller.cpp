#include "rules/money/tv_drop_controller.h"

#include "online/synchronized_time.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/receipt_service.h"
#include "rules/items/reward.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr float TVCheckInterval = 600;  // seconds
constexpr int SameSessionOffFocusTimeInSecond = 90;
const TimeSpan TVIconExistTime = TimeSpan::fromMinutes(8);

}  // namespace

TVDropController::TVDropController() {
    for (const auto& world : WorldInfoManager::instance()->allValues()) tvSet_->add(withNewBoost({world->worldID}));
}

void TVDropController::initAfterLoad() {
    updateAll([this](const TVRecord& record) { return withNewBoost({record.mapID}); });
    restartTimer();
}

void TVDropController::restartTimer() {
    scheduledAction_.dispatch();
    scheduledAction_ = SchedulerFactory::getScheduler()->addRepeatedFrameTimeSchedule(TVCheckInterval, TVCheckInterval,
                                                                                      [this] { dropTV(); });
}

void TVDropController::dropTV() {
    const DateTime endTime = SynchronizedTime::now() + TVIconExistTime;
    updateAll([&](TVRecord record) {
        record.hasTV = true;
        record.endTime = endTime;
        return withNewBoost(record);
    });
}

void TVDropController::reset() {
    updateAll([](TVRecord record) {
        record.hasTV = false;
        return record;
    });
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
    if (DevStateMachine::instance()->currentState() == HoardkeepState::Battle) Service<IReceipts>::get().showQueue();
    tvSet_->update(mapID, [](TVRecord& record) { record.hasTV = false; });
}

TVRecord TVDropController::withNewBoost(TVRecord record) {
    const double multiplier = rng_.unit();
    record.boostMultiplier = multiplier <= 0.7 ? 5 : multiplier <= 0.99 ? 10 : 50;
    record.boostDuration = rng_.unit() <= 0.8 ? 60 : 600;
    return record;
}

template <class F>
void TVDropController::updateAll(F change) {
    for (const auto& world : WorldInfoManager::instance()->allValues())
        tvSet_->update(world->worldID, [&](TVRecord& record) { record = change(record); });
}

}  // namespace Kelmar::inline Hoardkeep
