#pragma once

#include <algorithm>

#include "rules/items/dragon_info.h"

namespace Kelmar::inline Hoardkeep {

// A level of a dragon, an elevator or a bank.
struct BaseUpgradeLevelInfoRow {
    int level = 0;
    BigInt softCurrencyCost;     // of reaching it from the level before
    int hardCurrencyPayout = 0;  // paid on reaching it
};
BOOST_DESCRIBE_STRUCT(BaseUpgradeLevelInfoRow, (), (level, softCurrencyCost, hardCurrencyPayout))

// The levels that pay out hard currency, the lowest first.
class PayoutLevels {
public:
    PayoutLevels() = default;
    template <class Rows>
    explicit PayoutLevels(const Rows& rows) {
        for (const auto& row : rows) add(row);
        std::sort(levels_.begin(), levels_.end());
    }

    int getLastPayoutLevel(int level) const;  // the level itself or one below it; 0 when there is none
    int getNextPayoutLevel(int level) const;  // above it; 0 when there is none
    // Those that a climb passes or reaches.
    std::vector<int> getAllPayoutLevelWithinRange(int currentLevel, int targetLevel) const;

private:
    void add(const BaseUpgradeLevelInfoRow& row) {
        if (row.hardCurrencyPayout > 0) levels_.push_back(row.level);
    }
    template <class Row>
    void add(const Ref<const Row>& row) {
        add(*row);
    }

    std::vector<int> levels_;
};

// The levels of the elevator or of the bank.
template <class Row, class TManager>
class UpgradeLevelInfoManager : public ExcelConfigInfoManager<int, Ref<const Row>, TManager> {
public:
    UpgradeLevelInfoManager() : ExcelConfigInfoManager<int, Ref<const Row>, TManager>(&Row::level) {}
    const PayoutLevels& payouts() const { return payouts_; }

private:
    void onLoadComplete() override { payouts_ = PayoutLevels(this->infoList); }

    PayoutLevels payouts_;
};

struct TowerLevelInfoRow : BaseUpgradeLevelInfoRow {
    BigInt damageMultiplier;
    BigInt rewardMultiplierInt;       // whole part
    float rewardMultiplierFloat = 0;  // and fraction
};
BOOST_DESCRIBE_STRUCT(TowerLevelInfoRow, (BaseUpgradeLevelInfoRow),
                      (damageMultiplier, rewardMultiplierInt, rewardMultiplierFloat))

// The levels of all dragons of one tier and rarity.
struct TowerLevelInfo {
    Awaken awaken = Awaken::Awaken0;
    Rarity rarity = Rarity::rarity1;
    std::vector<TowerLevelInfoRow> list;  // from level 1 on

    Pair<Awaken, Rarity> key() const { return {awaken, rarity}; }
};
BOOST_DESCRIBE_STRUCT(TowerLevelInfo, (), (awaken, rarity, list))

class DragonLevelInfoManager final
    : public ExcelConfigInfoManager<Pair<Awaken, Rarity>, Ref<const TowerLevelInfo>, DragonLevelInfoManager> {
public:
    DragonLevelInfoManager();
    bool recalculateExcel() const override { return false; }

    using InfoManager::get;
    Ref<const TowerLevelInfo> get(Awaken awaken, Rarity rarity) const { return InfoManager::get({awaken, rarity}); }
    // Fails for a level that doesn't exist.
    const TowerLevelInfoRow& get(Awaken awaken, Rarity rarity, int level) const;
    const PayoutLevels& payouts(Awaken awaken, Rarity rarity) const { return payouts_.at({awaken, rarity}); }

private:
    void onLoadComplete() override;

    OrderedMap<Pair<Awaken, Rarity>, PayoutLevels> payouts_;
};

}  // namespace Kelmar::inline Hoardkeep
