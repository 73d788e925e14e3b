#pragma once

#include "core/random.h"
#include "futures/future.h"
#include "host/tables/config_info.h"
#include "observable/seq/operators.h"
#include "rules/campaigns/balance_unlock.h"
#include "rules/flow/notify_controller.h"
#include "rules/timed.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

struct IReward;
struct ProfileData;

enum class ExpeditionRarity { common, uncommon, rare };
BOOST_DESCRIBE_ENUM(ExpeditionRarity, common, uncommon, rare)
constexpr bool savedByName(ExpeditionRarity) { return true; }

// Something that can lie at the end of a route, and its share.
struct DrawableReward {
    Ref<const IReward> reward;
    float probability = 0;
};

// A kind of route: how often it is offered, how long it takes and what can be found there.
struct ExpeditionInfo {
    std::vector<DrawableReward> drawableRewards() const;

    ExpeditionRarity rarity = ExpeditionRarity::common;
    std::string bgTexturePath, fgSpriteName;
    float probability = 0;
    std::string duration, durationVariation;  // such as "1h30m"; the second is how far it may be off the first
    int rewardCount = 0;
    std::vector<std::string> rewardList;  // rewards whose last argument is their share
};
BOOST_DESCRIBE_STRUCT(ExpeditionInfo, (),
                      (rarity, bgTexturePath, fgSpriteName, probability, duration, durationVariation, rewardCount,
                       rewardList))

class ExpeditionInfoManager final
    : public ExcelConfigInfoManager<ExpeditionRarity, Ref<const ExpeditionInfo>, ExpeditionInfoManager> {
public:
    ExpeditionInfoManager();
    bool recalculateExcel() const override { return false; }
};

// A route on offer, or the one that the scout has taken.
struct ExpeditionRecord : ITimed {
    DateTime startTime() const override { return startTime_; }
    DateTime expiryTime() const override { return startTime_ + std::max(duration - speedup, TimeSpan()); }
    bool isTaken() const { return startTime_ != DateTime::minimum(); }
    Ref<const ExpeditionInfo> info() const { return ExpeditionInfoManager::instance()->get(rarity); }
    std::vector<Ref<const IReward>> getRewards() const;

    ExpeditionRarity rarity = ExpeditionRarity::common;
    int index = 0;  // its place among the offers, not saved
    std::vector<std::string> rewards;
    TimeSpan duration, speedup;  // the second is what advertisements have cut off the first
    Moment startTime_;
};
BOOST_DESCRIBE_STRUCT(ExpeditionRecord, (), (rarity, rewards, duration, speedup, startTime_))

// The routes that the scout can take, one at a time. He is on his way while the game is closed, too. Once he is back
// and his finds are redeemed, there are new routes.
class ExpeditionController final : public Object {
public:
    static constexpr int expeditionPerSpawn = 3;

    static const Ref<ExpeditionController>& instance() { return singleton<ExpeditionController>(); }

    Validation<bool> startExpedition(const ExpeditionRecord& record);
    // Cuts the time for an advertisement. False when that was left early.
    Ref<Future<bool>> speedupExpedition(int seconds);
    // Hands out the finds, at any time: when to ask for them is the screen's matter. Those that can't be given now
    // stay, and the expedition with them.
    Validation<bool> redeemExpedition();
    Validation<bool> refreshExpedition();  // other routes

    // The length of a text such as "2h30m" or "45m". What can't be read is logged and counts nothing.
    static int stringToSeconds(std::string_view timeString);

    void saveExpeditionDataToLocal(ProfileData& profile) const;
    void loadExpeditionDataFromLocal(const ProfileData& profile);

private:
    using Record = Ref<const ExpeditionRecord>;

    void spawnExpedition();
    std::vector<std::string> drawReward(const ExpeditionInfo& info);
    TimeSpan getTime(const ExpeditionInfo& info);
    void updateExpedition(int index, const std::function<void(ExpeditionRecord&)>& updateAction = {});
    void followExpedition();

    Random rand_{"ExpeditionController"};
    const Ref<MutableSeq<Record>> records_ = make<MutableSeq<Record>>();
    EndWatch end_{[this] { followExpedition(); }};

public:
    const Ref<Seq<Record>> expeditionRecordsSeq = records_;
    // The one under way, or back with its finds.
    const Ref<SingleSeq<Record>> activeExpeditionSeq =
        Observable::takeFirst(Observable::filterBy(records_, [](const Record& record) { return record->isTaken(); }));
    SmartEvent<> onRedeemExpedition{this};  // its finds have been handed out
    BalanceUnlock unlock{StatisticController::EXPEDITION_UNLOCKED, NotifyController::EXPEDITION, 180'000'000'000};
};

}  // namespace Kelmar::inline Hoardkeep
