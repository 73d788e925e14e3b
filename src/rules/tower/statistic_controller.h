#pragma once

#include "core/big_int.h"
#include "core/date_time.h"
#include "core/process_wide.h"
#include "events/registration.h"
#include "observable/map/mutable_map.h"
#include "online/synchronized_time.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;

// The statistics as they are saved.
struct StatisticsRecord {
    OrderedMap<CurrencyType, BigInt> spentCash;
    Moment lastRewardBountyTicketTimeStamp;
    DateTime installTime;
    bool spaceshipUnlocked = false, expeditionUnlocked = false, bountyMissionUnlocked = false;
    bool tvFirstBoostUnlocked = false;
    TimeSpan totalActivePlayTime;
    int totalLoginDay = 0;
};
BOOST_DESCRIBE_STRUCT(StatisticsRecord, (),
                      (spentCash, lastRewardBountyTicketTimeStamp, installTime, spaceshipUnlocked, expeditionUnlocked,
                       bountyMissionUnlocked, tvFirstBoostUnlocked, totalActivePlayTime, totalLoginDay))

// A few texts about the progress in a save, for a player who has to choose between two.
struct StatisticDisplay {
    std::string Soft0, Soft1, DragonCount, UnlockedWorldCount, TimeStamp;
};
BOOST_DESCRIBE_STRUCT(StatisticDisplay, (), (Soft0, Soft1, DragonCount, UnlockedWorldCount, TimeStamp))

// What is remembered of the player's whole life in the game, each thing by name: money spent under the name of its
// currency, login days, and features that have been opened once and for all.
class StatisticController final : public Object {
public:
    static constexpr char LAST_REWARD_BOUNTY_TICKET_TIMESTAMP[] = "LastRewardBountyTicketTimeStamp";  // moment
    static constexpr char INSTALL_TIME[] = "InstallTime";                                             // date
    static constexpr char SPACESHIP_UNLOCKED[] = "SpaceshipUnlocked";                                 // bool
    static constexpr char EXPEDITION_UNLOCKED[] = "ExpeditionUnlocked";                               // bool
    static constexpr char BOUNTY_MISSION_UNLOCKED[] = "bountyMissionUnlocked";                        // bool
    static constexpr char TV_FIRST_BOOST_UNLOCKED[] = "TvFirstBoostUnlocked";                         // bool
    static constexpr char TOTAL_LOGIN_DAY[] = "TotalLoginDay";                                        // int
    static constexpr char USERNAME[] = "UserName";                                                    // text
    static constexpr char TIME_STAMP[] = "TimeStamp";                                                 // date

    StatisticController();
    static const Ref<StatisticController>& instance() { return singleton<StatisticController>(); }

    // Fails for a name that isn't there and for a value of another kind.
    template <class T>
    T getStatistic(const std::string& key) const {
        return statistics_->at(key).template get<T>();
    }
    void setStatistic(const std::string& key, Value value) { statistics_->upsert(key, std::move(value)); }
    template <class T, class F>
    void updateStatisticAction(const std::string& key, F change) {
        setStatistic(key, T(change(getStatistic<T>(key))));
    }
    TimeSpan totalActivePlayTime() const { return totalActivePlayTime_; }

    void updateStatistics();                // counts a login day when a new one has begun
    StatisticDisplay generateStat() const;  // in a few lines, to choose between two games

    void saveStatisticToLocal(ProfileData& profile) const;
    void loadStatisticFromLocal(const ProfileData& profile);

private:
    void initialize();

    const Ref<MutableMap<std::string, Value>> statistics_ = make<MutableMap<std::string, Value>>();
    TimeSpan totalActivePlayTime_;
    StatisticDisplay loaded_;
    Ref<Registration> updateReg_, loginReg_, dayReg_;

public:
    const Ref<Map<std::string, Value>> statistics = statistics_;
};

}  // namespace Kelmar::inline Hoardkeep
