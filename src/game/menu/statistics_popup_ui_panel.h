#pragma once

#include "rules/money/big_int_float.h"
#include "ui/element_collections.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// What an open world has and earns.
class WorldStatisticsUIItem final : public UIElement {
public:
    explicit WorldStatisticsUIItem(const std::string& worldID);

private:
    Property<std::string> title_{*this, "title"}, levelCount_{*this, "level_count"},
        activeLevelCount_{*this, "active_level_count"}, idleLevelCount_{*this, "idle_level_count"},
        idleCash_{*this, "idle_cash"}, incomeFactor_{*this, "income_factor"};
};

// The player's hoard in figures, as it is when the popup opens.
class StatisticsPopupUIPanel final : public AnimatedPopupPanel<StatisticsPopupUIPanel> {
public:
    StatisticsPopupUIPanel();
    void showPanel() override;

private:
    Part<ButtonElement> cancelBtn_{*this, "cancel"};
    Property<std::string> netWorth_{*this, "net_worth"}, idleCash_{*this, "idle_cash"},
        idleLevelCount_{*this, "idle_level_count"};
    Property<int> towerCount_{*this, "tower_count"}, uniqueTowerCount_{*this, "unique_tower_count"},
        levelCount_{*this, "level_count"}, activeLevelCount_{*this, "active_level_count"};
    Part<UISequence<WorldStatisticsUIItem>> worldStatList_{*this, "world_stat_list"};
};

}  // namespace Kelmar::inline Hoardkeep
