#pragma once

#include "game/shell/model_binders.h"
#include "game/shell/question.h"
#include "rules/shop/product_info.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

// Asks whether the player really wants to buy a product, and shows what it is.
class ConfirmPurchasePopupUIPanel final : public AnimatedPopupPanel<ConfirmPurchasePopupUIPanel> {
public:
    ConfirmPurchasePopupUIPanel();
    // Fails while another purchase is being asked about.
    Ref<Future<bool>> inquire(const Ref<const ProductInfo>& product);
    void hidePanel() override;
    void cleanUp() override { question_.answer(false); }

    Part<ButtonElement> confirmButton{*this, "confirmButton"}, backButton{*this, "backButton"};

private:
    void show(const IReward& reward);
    void answer(bool agreed);

    Part<StateControl<RewardType>> itemController_{*this, "itemController"};
    Part<SpriteElement> icon_{itemController_, "icon"};
    Part<UISpineModelElement> dragonSpine_{itemController_, "dragonSpine"};
    Property<std::string> amount_{itemController_, "amount"}, duration_{itemController_, "duration"};
    Property<std::string> name_{*this, "name"}, cost_{*this, "cost"};
    Question<bool> question_;
};

}  // namespace Kelmar::inline Hoardkeep
