#pragma once

#include "core/scheduling/scheduler.h"
#include "game/shop/shop_product_elements.h"

// What lies beside the map of the invasion.
namespace Kelmar::inline Hoardkeep {

// A dragon for tokens, on a banner of its own.
class InvasionShopBannerElement final : public ShopProductElement {
public:
    explicit InvasionShopBannerElement(const Ref<const ProductInfo>& info);
};

// What the tokens of the invasion buy.
class InvasionShopUI : public UIElement {
public:
    InvasionShopUI();
    void showShop();

private:
    Part<TweenElement> tween_{*this, ""};
    Part<ButtonElement> cancelBtn_{*this, "cancel"};
    Part<ScrollRectElement> scrollView_{*this, "scrollView"};
    Part<UIElement> boostSection_{scrollView_, "boost"}, chestSection_{scrollView_, "chest"},
        dragonSection_{scrollView_, "dragon"};
    Part<UISequence<ShopBoostProductElement>> boostUISeq_{boostSection_, "boostList"};
    Part<UISequence<ShopChestProductElement>> chestUISeq_{chestSection_, "chestList"};
    Part<UISequence<InvasionShopBannerElement>> dragonUISeq_{dragonSection_, "dragonList"};
};

// A player's place, name and wave.
class LeaderboardItemUI : public UIElement {
public:
    LeaderboardItemUI() = default;
    LeaderboardItemUI(const Pair<std::string, int>& entry, int position);
    void setName(const std::string& name) { name_ = name; }
    void setDisplay(int rank, int score);  // below 1 the rank isn't known

private:
    Property<std::string> name_{*this, "name"};
    Property<int> score_{*this, "score"};
    Part<StateControl<int>> icon_{*this, "icon", -1};
    Property<std::string> rank_{icon_, "rank"};
};

// The best players, and how far this one has come.
class InvasionLeaderboardUI : public UIElement {
public:
    InvasionLeaderboardUI();
    void refresh();
    void showLeaderBoard();

private:
    Part<TweenElement> tween_{*this, ""};
    Part<ButtonElement> cancelBtn_{*this, "cancel"};
    Part<LeaderboardItemUI> currentUserRankItem_{*this, "rankItem"};
    Part<ScrollRectElement> scrollView_{*this, "scrollView"};
    Part<UISequence<LeaderboardItemUI>> playerList_{scrollView_, "playerList"};
    Part<UIElement> emptyIcon_{*this, "empty"};
    RegistrationGroup regs_;
};

enum class InvasionTutorialState { prepare, battle, reward };
BOOST_DESCRIBE_ENUM(InvasionTutorialState, prepare, battle, reward)

// Three pages on how an invasion is won.
class InvasionTutorialUI : public StateControl<InvasionTutorialState> {
public:
    InvasionTutorialUI();
    void showTutorial();

private:
    Part<TweenElement> tween_{*this, ""};
    Part<ButtonElement> cancelButton_{*this, "cancel"}, prepareButton_{*this, "prepare"},
        battleButton_{*this, "battle"}, rewardButton_{*this, "reward"};
};

}  // namespace Kelmar::inline Hoardkeep
