/*
 * Keeps the player's statistics as values under names, with the active play time in a field beside
 * them, and carries both to and from the profile. Frame updates add play time, a login sets the
 * name, and a new day moves the login count on. For display it also sums up money, dragons and
 * worlds from the other controllers, or hands back the loaded summary while the worlds' earnings
 * aren't known yet.
 */
#include "rules/tower/statistic_controller.h"

#include "rules/account/play_fab_controller.h"
#include "rules/flow/game_run.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

StatisticController::StatisticController()
    : updateReg_(GameRun::instance()->onUpdate.register_([this](float deltaTime) {
          // The product is cut to whole ticks, so an update loses less than one tick.
          totalActivePlayTime_ =
              totalActivePlayTime_ + TimeSpan{static_cast<std::int64_t>(deltaTime * TimeSpan::ticksPerSecond)};
      })),
      loginReg_(PlayFabController::instance()->onLoginEvent.register_(
          [this](const TorqLoginResult& login) { setStatistic(USERNAME, login.displayName); })) {
    // The starting values have to be there before updateStatistics runs, as it reads TIME_STAMP
    // and adds to TOTAL_LOGIN_DAY.
    initialize();
    dayReg_ = SynchronizedTime::registerOnDay([this] { updateStatistics(); });
}

void StatisticController::initialize() {
    // Spent cash is filed under the currency's enum name; saving and loading build the same key,
    // so all three have to agree.
    for (const CurrencyType type : CurrencyHelper::softCurrencyTypes()) setStatistic(enumName(type), BigInt());
    // Set as a Moment because saving reads it back by that type, while the two times below are
    // read as DateTime.
    setStatistic(LAST_REWARD_BOUNTY_TICKET_TIMESTAMP, Moment(SynchronizedTime::now()));
    setStatistic(INSTALL_TIME, SynchronizedTime::now());
    // Lies before the start of any real day, so the first updateStatistics counts day 1.
    setStatistic(TIME_STAMP, DateTime::minimum());
    for (const char* opened :
         {SPACESHIP_UNLOCKED, EXPEDITION_UNLOCKED, BOUNTY_MISSION_UNLOCKED, TV_FIRST_BOOST_UNLOCKED})
        setStatistic(opened, false);
    setStatistic(TOTAL_LOGIN_DAY, 0);
    // Filled in by the login event; saveStatisticToLocal doesn't store it.
    setStatistic(USERNAME, std::string());
    totalActivePlayTime_ = {};
}

void StatisticController::updateStatistics() {
    // Counts a day once: with a stamp of 23:50 yesterday, a call at 00:05 adds 1, and a second
    // call at 09:00 finds the stamp 00:05 and adds nothing. The stamp may only be renewed after
    // this comparison.
    if (SynchronizedTime::startOfDay() > getStatistic<DateTime>(TIME_STAMP))
        updateStatisticAction<int>(TOTAL_LOGIN_DAY, [](int days) { return days + 1; });
    setStatistic(TIME_STAMP, SynchronizedTime::now());
}

StatisticDisplay StatisticController::generateStat() const {
    // What the worlds earn isn't known before the first tower stands: until then the game is as it was saved.
    if (IdleCashController::instance()->idleCashOfEachWorld->count() == 0 && !loaded_.TimeStamp.empty()) return loaded_;
    const auto& profile = *UserProfileController::instance();
    // Whoever shows it adds the unit of the rate and the closing parenthesis.
    const auto money = [&](CurrencyType type) {
        return BigIntHelper::toDisplayString(profile.currencyMap->getOrElse(type, 0)) + " (" +
               IdleCashController::instance()->getBoostedAllWorldIdleCashRate(type).toString();
    };
    int worlds = 0;
    for (const auto& [mapID, world] : *profile.worldRecordMap) worlds += world->unlocked;
    // Cuts the text to the minute: from a form like 2031-04-05T06:07:08, 16 characters leave
    // 2031-04-05T06:07, and index 10 is the separator that becomes a blank.
    std::string now = TimeZone::local(SynchronizedTime::now()).toString().substr(0, 16);
    now[10] = ' ';
    return {money(CurrencyType::Soft0), money(CurrencyType::Soft1),
            std::to_string(InventoryController::instance()->dragonMap->count()), std::to_string(worlds), now};
}

void StatisticController::saveStatisticToLocal(ProfileData& profile) const {
    StatisticsRecord record;
    for (const CurrencyType type : CurrencyHelper::softCurrencyTypes())
        record.spentCash.add(type, getStatistic<BigInt>(enumName(type)));
    record.lastRewardBountyTicketTimeStamp = getStatistic<Moment>(LAST_REWARD_BOUNTY_TICKET_TIMESTAMP);
    record.installTime = getStatistic<DateTime>(INSTALL_TIME);
    record.spaceshipUnlocked = getStatistic<bool>(SPACESHIP_UNLOCKED);
    record.expeditionUnlocked = getStatistic<bool>(EXPEDITION_UNLOCKED);
    record.bountyMissionUnlocked = getStatistic<bool>(BOUNTY_MISSION_UNLOCKED);
    record.tvFirstBoostUnlocked = getStatistic<bool>(TV_FIRST_BOOST_UNLOCKED);
    record.totalActivePlayTime = totalActivePlayTime_;
    record.totalLoginDay = getStatistic<int>(TOTAL_LOGIN_DAY);
    profile.Statistics = record;
    // In a save made before the idle cash is known, this writes a loaded summary back unchanged
    // instead of one without earnings.
    profile.StatisticDisplay = generateStat();
    // The time of the last updateStatistics, not of this save, so that the day comparison goes on
    // correctly after loading.
    profile.TimeStamp = getStatistic<DateTime>(TIME_STAMP);
}

void StatisticController::loadStatisticFromLocal(const ProfileData& profile) {
    loaded_ = profile.StatisticDisplay;
    if (const auto& record = profile.Statistics) {
        for (const CurrencyType type : CurrencyHelper::softCurrencyTypes()) {
            const BigInt* spent = record->spentCash.find(type);
            // A currency missing from the record is set to zero, or the amount from before the
            // load would stay.
            setStatistic(enumName(type), spent ? *spent : BigInt());
        }
        setStatistic(LAST_REWARD_BOUNTY_TICKET_TIMESTAMP, record->lastRewardBountyTicketTimeStamp);
        setStatistic(INSTALL_TIME, record->installTime);
        setStatistic(SPACESHIP_UNLOCKED, record->spaceshipUnlocked);
        setStatistic(EXPEDITION_UNLOCKED, record->expeditionUnlocked);
        setStatistic(BOUNTY_MISSION_UNLOCKED, record->bountyMissionUnlocked);
        setStatistic(TV_FIRST_BOOST_UNLOCKED, record->tvFirstBoostUnlocked);
        setStatistic(TOTAL_LOGIN_DAY, record->totalLoginDay);
        totalActivePlayTime_ = record->totalActivePlayTime;
    } else {
        initialize();
    }
    // Has to come last, as initialize sets the stamp to the minimum, and the next updateStatistics
    // would then count a day that may have been counted already.
    setStatistic(TIME_STAMP, profile.TimeStamp);
}

}  // namespace Kelmar::inline Hoardkeep
