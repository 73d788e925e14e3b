#pragma once

#include "core/process_wide.h"
#include "futures/future.h"
#include "observable/seq/mutable_seq.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;

enum class BoostType { Permanent, AdBoost, Normal };
BOOST_DESCRIBE_ENUM(BoostType, Permanent, AdBoost, Normal)
constexpr bool savedByName(BoostType) { return true; }

// Income times `multiplier` for a while. Boosts that run side by side add up.
struct BoostMultiplierRecord : ITimed {
    BoostMultiplierRecord() = default;
    BoostMultiplierRecord(int multiplier, int duration, BoostType type);  // from now on
    DateTime startTime() const override { return _startTime; }
    DateTime expiryTime() const override { return _startTime + TimeSpan::fromSeconds(duration); }
    bool isBoostActive(DateTime moment) const { return startTime() <= moment && moment < expiryTime(); }
    bool isMoneyRain() const { return boostType == BoostType::AdBoost && multiplier == MONEY_RAIN; }

    static constexpr int MONEY_RAIN = 100;  // for half a minute, and only on what the tower on screen earns

    BoostType boostType = BoostType::Normal;
    int multiplier = 0;
    Moment _startTime;  // named as it is saved
    int duration = 0;   // seconds

    // Not saved
    bool active = false;  // counts now
    DateTime end;         // at the last look, to sort them by
    int number = 0;       // tells apart boosts that end together
};
BOOST_DESCRIBE_STRUCT(BoostMultiplierRecord, (), (boostType, multiplier, _startTime, duration))

// The boosts on what the towers earn. The same one again makes the first last longer, others add up. One that has ended
// stays known as long as somebody is still to be paid for the time in which it ran.
class Boosts final : public Object {
public:
    using Boost = Ref<const BoostMultiplierRecord>;

    Boosts();
    static const Ref<Boosts>& instance() { return singleton<Boosts>(); }

    void activateBoost(int multiplier, int duration, BoostType type);  // seconds
    Validation<bool> giveAdBoost(int multiplier, int duration);
    Ref<Future<bool>> watchAdAndGiveAdBoost(int multiplier, int duration);

    int getCurrentMultiplier() const;  // on all that the tower earns
    int getMultiplierAtTimeStamp(DateTime moment) const;
    int getIdleMultiplierAtTimeStamp(DateTime moment) const;
    // `startTime`, now, and every moment in between at which a boost began or ended; the earliest first.
    std::vector<DateTime> getBoostTimeStampList(DateTime startTime) const;
    void clearExpiredBoosts();  // everybody has been paid

    void saveBoostsToLocal(ProfileData& profile) const;
    void loadBoostsFromLocal(const ProfileData& profile);
    void resetBoosts();

private:
    void refreshBoostRecords();
    int sumAt(DateTime moment, bool withMoneyRain) const;

    const Ref<MutableSeq<Boost>> boosts_ = make<MutableSeq<Boost>>();
    int boostNumber_ = 0;
    EndWatch ends_{[this] { refreshBoostRecords(); }};

public:
    const Ref<Seq<Boost>> boostMultiplierSeq = boosts_;  // ended ones too
    const Ref<Seq<Boost>> activeBoostSeq;                // the first to end comes first
    const Ref<SingleSeq<Boost>> firstActiveBoostSingleSeq;
    const Ref<SingleSeq<int>> totalActiveBoostMultiplierSeq;
};

}  // namespace Kelmar::inline Hoardkeep
