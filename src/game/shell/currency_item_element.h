#pragma once

#include "game/flow/screen_button.h"
#include "rules/money/currency.h"
#include "rules/tower/world_info.h"
#include "ui/display_elements.h"
#include "ui/element_collections.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A currency's picture with the player's balance, which it follows for as long as it is there.
class CurrencyItemElement final : public SpriteElement {
public:
    // One that can be disabled hides while there is nothing of it.
    CurrencyItemElement(CurrencyType currency, bool canDisable);
    // What the worlds of a tier pay in. Hidden until one of them is open.
    explicit CurrencyItemElement(Awaken awaken);
    void setCurrency(const BigInt& amount);

private:
    void follow(CurrencyType currency);

    bool canDisable_ = false;
    Property<std::string> amount_{*this, "amount"};
    Ref<Registration> onCurrencyChangeReg_, onWorldUnlockReg_;
};

// Opens the top of the shop.
class ShopButton : public ScreenButton {
public:
    ShopButton();
};

// What worlds are paid with, and hard currency: the upper row of whole screens. The plus beside each leads to the shop.
class CurrencyItems : public UISequence<CurrencyItemElement> {
public:
    CurrencyItems();

private:
    ShopButton plusButton_;
};

}  // namespace Kelmar::inline Hoardkeep
