#pragma once

#include <map>
#include <vector>

#include "core/big_int.h"
#include "core/date_time.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct MainMissionInfo;

// Less than a twentieth of what the player has: nobody thinks twice.
bool costsLittle(const BigInt& price, CurrencyType currency);

// What the simulated player does besides the tower. Every present is taken and used at once, the tree house grows when
// that costs little, the scout is always on his way, and each ticket becomes a won fight. Whatever the present main
// mission wants beyond that is done as soon as it can be. Gems buy one dragon a day, and something special when enough
// of them have been saved: what is on offer, or a legendary chest.
class Pastimes {
public:
    void enjoy(TimeSpan now);
    void letMoneyRain();  // once a day

    // When a main mission was done; never if it hasn't been yet.
    TimeSpan when(int missionId) const;
    int longest() const;                               // the number of the mission that took the longest
    double gemsADay(int firstDay, int lastDay) const;  // that came in
    int treats() const { return treats_; }             // special things bought

private:
    void followMissions(TimeSpan now);
    void drawForGems(int day);
    void visitShop();

    std::vector<TimeSpan> done_;  // in their order
    std::map<int, int> gems_;     // that came in, by day
    int savedGems_ = 0;
    int lastDraw_ = 0;  // its day
    int treats_ = 0;
    DateTime lastRain_;
};

}  // namespace Kelmar::inline Hoardkeep
