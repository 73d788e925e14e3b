#pragma once

#include "game/flow/boost_soul_inventory_state_param.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/items/character_views.h"
#include "game/shell/decorations.h"
#include "rules/money/boosts.h"

namespace Kelmar::inline Hoardkeep {

// A running boost: a small card on every page, and a line on the overview.
class ActiveBoostItemElement : public SpriteElement {
public:
    explicit ActiveBoostItemElement(const BoostMultiplierRecord& boost);

private:
    Part<SpriteElement> icon_{*this, "icon"};
    Part<LocalizedCountdown> timer_{*this, "timer"};
};
class BoostOverviewItem : public LocalizedCountdown {
public:
    explicit BoostOverviewItem(const BoostMultiplierRecord& boost);
};

// A stack of boosts or of instant cash. A tap uses one of them.
class BoostInventoryItemElement : public StateButtonElement<InventoryItemType> {
public:
    explicit BoostInventoryItemElement(const BoostItem& item);
    explicit BoostInventoryItemElement(const InstantCashItem& item);

private:
    template <class Item>
    void show(const Item& item);
    void updateInstantCash(int duration);

    Part<SpriteElement> frame_{*this, ""}, icon_{*this, "icon"};
    RegistrationGroup regs_;
};

class SoulInventoryItemElement : public SubUIElement<DragonSoulItemElement> {
public:
    explicit SoulInventoryItemElement(const DragonSoulItem& item);
};

// What the player can use at once: boosts and instant cash; the souls that lie in store; and the boosts that run. The
// rows are there while somebody looks at them.
class BoostSoulInventoryUIPanel final : public AnimatedPanel<BoostSoulInventoryUIPanel> {
public:
    BoostSoulInventoryUIPanel();
    void showPanel() override;  // on the page that was open last
    void hidePanel() override;
    void goToState(BoostSoulState next);

private:
    void makeLists();
    void updateRunning();
    void updateEmptyIcon();

    using BoostItems = Ref<Seq<Ref<BoostInventoryItemElement>>>;
    BoostItems boostUISeq_, instantCashUISeq_;

    Part<StateControl<BoostSoulState>> state_{*this, ""}, emptyIcon_{*this, "emptyIcon"};
    Part<ButtonElement> cancelButton_{*this, "cancelButton"}, backButton_{*this, "backButton"},
        overviewButton_{*this, "overviewButton"};
    Part<StateButtonElement<BoostSoulState>> boostsButton_{*this, "boostsButton"},
        instantCashButton_{*this, "instantCashButton"}, soulsButton_{*this, "soulsButton"};
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Part<StateControl<ActiveInactiveState>> activeBoostState_{*this, "activeBoostState"};
    Part<UISequence<ActiveBoostItemElement>> activeBoostList_{activeBoostState_, ""};
    Part<UISequence<BoostInventoryItemElement>> boostItemList_{*this, "Boosts, InstantCash"};
    Part<UISequence<SoulInventoryItemElement>> soulItemList_{*this, "Souls"};
    Part<UISequence<BoostOverviewItem>> overviewList_{*this, "overviewList"};
    RegistrationGroup listRegs_;
};

class BoostSoulInventoryState final
    : public SheetState<BoostSoulInventoryState, BoostSoulInventoryUIPanel, HoardkeepState::UI_BoostSoulInventory> {
public:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::Battle); }
};

}  // namespace Kelmar::inline Hoardkeep
