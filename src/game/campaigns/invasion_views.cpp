/*
 * Fills the shop, the leaderboard and the tutorial beside the invasion map and brings them on
 * screen. The constructors do the lasting work: they wire the buttons, pick the goods and tie the
 * leaderboard to the sequence and the rank that InvasionController holds. Showing a view later
 * only starts its tween and puts it back to its first row or page. The cancel buttons all go
 * through InvasionUIPanel, so no view closes itself.
 */
#include "game/campaigns/invasion_views.h"

#include "engine/log.h"
#include "game/campaigns/invasion_ui_panel.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

void leave() { InvasionUIPanel::instance()->onClickCancel(); }

// Opens a view at the top of its list, once that has its rows.
void open(TweenElement& tween, ScrollRectElement& list) {
    // The callback keeps a plain reference to the list, so the view has to outlive this short
    // delay.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.1f, [&list] { list.scrollToTop(); });
    tween.startTween(AnimatedUIPanelElement::SHOW_PANEL_TWEEN);
}

// A price of several parts doesn't count, even if one of them is in tokens.
bool costsTokens(const ProductInfo& product) {
    const auto price = product.getCost();
    const auto tokens = price.size() == 1 ? as<const CurrencyCost>(price.front()) : nullptr;
    return tokens && tokens->currencyType == CurrencyType::InvasionToken;
}

// What is sold here alone and begins with a reward of that type.
template <class Element>
void offer(UISequence<Element>& list, RewardType type) {
    std::vector<Ref<Element>> goods;
    // Only the first reward picks the section: a product with a boost and then a chest is listed
    // under boosts alone. Whatever costs tokens therefore needs at least one reward.
    for (const auto& product : ProductInfoManager::instance()->ofCategory(ProductCategory::Hidden))
        if (costsTokens(*product) && product->getRewards().at(0)->type() == type)
            goods.push_back(make<Element>(product));
    list.setSequence(goods);
}

}  // namespace

// The shop

InvasionShopBannerElement::InvasionShopBannerElement(const Ref<const ProductInfo>& info) : ShopProductElement(info) {
    write(BinderProperty::spriteNameProperty, SpriteResolver::getBannerSpriteName(info->productId));
}

InvasionShopUI::InvasionShopUI() {
    cancelBtn_.setLeftClick(leave);
    offer(boostUISeq_, RewardType::Boost);
    offer(chestUISeq_, RewardType::Chest);
    offer(dragonUISeq_, RewardType::Character);
}

void InvasionShopUI::showShop() { open(tween_, scrollView_); }

// The leaderboard

LeaderboardItemUI::LeaderboardItemUI(const Pair<std::string, int>& entry, int position) {
    name_ = entry.a.empty() ? "Unknown" : entry.a;
    // Positions count from 0 and ranks from 1, so the row at position 0 shows rank 1.
    setDisplay(position + 1, entry.b);
}

void LeaderboardItemUI::setDisplay(int rank, int score) {
    score_ = score;
    rank_ = rank < 1 ? "???" : toText(rank);
    icon_.setCurrentState(rank);
}

InvasionLeaderboardUI::InvasionLeaderboardUI() {
    const auto& invasion = InvasionController::instance();
    cancelBtn_.setLeftClick([] {
        engine::Log::warning("cancel calling");
        leave();
    });
    playerList_.setSequence(Observable::mapWithIndex(
        invasion->leaderboardSeq,
        [](int position, const Pair<std::string, int>& entry) { return make<LeaderboardItemUI>(entry, position); }));
    const auto showEmpty = [this, players = invasion->leaderboardSeq] { emptyIcon_.setEnabled(players->count() == 0); };
    regs_ += Observable::onAnyChange(*invasion->leaderboardSeq, showEmpty);
    // The registration tells of later changes only; this call covers what the sequence holds
    // already. The same goes for the own rank below.
    showEmpty();
    const auto showOwn = [this](const Pair<int, int>& own) { currentUserRankItem_.setDisplay(own.a, own.b); };
    regs_ += Observable::monitorNewValue(*invasion->userRank, 0, showOwn);
    showOwn(invasion->userRank->content());
}

void InvasionLeaderboardUI::refresh() {
    InvasionController::instance()->refreshLeaderboard(false);
    // The observed rank carries only place and score, so the name is fetched from the statistics
    // on each refresh.
    const auto name = StatisticController::instance()->getStatistic<std::string>(StatisticController::USERNAME);
    currentUserRankItem_.setName(name.empty() ? "[Unknown]" : name);
}

void InvasionLeaderboardUI::showLeaderBoard() { open(tween_, scrollView_); }

// The tutorial

InvasionTutorialUI::InvasionTutorialUI() {
    using enum InvasionTutorialState;
    cancelButton_.setLeftClick(leave);
    prepareButton_.setLeftClick([this] { setCurrentState(prepare); });
    battleButton_.setLeftClick([this] { setCurrentState(battle); });
    rewardButton_.setLeftClick([this] { setCurrentState(reward); });
}

void InvasionTutorialUI::showTutorial() {
    // Begins at the first page again, whichever page was open last.
    setCurrentState(InvasionTutorialState::prepare);
    tween_.startTween(AnimatedUIPanelElement::SHOW_PANEL_TWEEN);
}

}  // namespace Kelmar::inline Hoardkeep
