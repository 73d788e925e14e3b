#pragma once

#include "core/process_wide.h"
#include "events/variable.h"
#include "futures/future.h"
#include "observable/map/mutable_map.h"
#include "rules/money/currency.h"
#include "rules/shop/package_controller.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;

// What the game remembers of asking the player for a rating.
struct MiscRecord {
    bool hasShowRatingPopup = false;            // answered to the end, so never again
    int lastShowRatingPopupDailyRewardIdx = 0;  // the daily reward at which it was last answered
};
BOOST_DESCRIBE_STRUCT(MiscRecord, (), (hasShowRatingPopup, lastShowRatingPopupDailyRewardIdx))

// When the player may be asked for a rating, and the burst: half a minute of hundredfold income for watching a video.
class MiscDataController final : public Object {
public:
    static constexpr int PeriodForShowRatingPopupAgain = 5;  // daily rewards

    static const Ref<MiscDataController>& instance() { return singleton<MiscDataController>(); }

    bool canShowRatingPopup() const;
    // True when the video was watched to its end and the burst has begun.
    Ref<Future<bool>> watchTvBurst();

    void saveMiscDataToLocal(ProfileData& data) const;
    void loadMiscDataFromLocal(const ProfileData& data);

    MiscRecord miscRecord;

private:
    void startTvBurst();
    void followTvBurst();

    const Ref<Variable<DateTime>> tvBurst_ = make<Variable<DateTime>>(DateTime::minimum());
    const Ref<MutableMap<CurrencyType, BigInt>> tvBurstGains_ = make<MutableMap<CurrencyType, BigInt>>();
    Moment tvBurstEnd_ = Moment::planned();
    EndWatch tvBurstWatch_{[this] { followTvBurst(); }};
    Ref<Registration> tvBurstReg_;

public:
    const Ref<IVariable<DateTime>> tvBurst = tvBurst_;  // when it ends; the minimum while there is none
    const Ref<Map<CurrencyType, BigInt>> tvBurstGainMap = tvBurstGains_;
};

}  // namespace Kelmar::inline Hoardkeep
