/*
 * Keeps the routes on offer as a list of shared records; the one with a start time is the
 * expedition under way. A draw from the route table fills the list, starting stamps one record, an
 * advertisement shortens the trip, and redeeming hands out the finds and draws a new list. Changes
 * to a single record go through updateExpedition, which swaps in an edited copy and passes the new
 * end to the end watch. A record's index has to match its place in the list, since that is how it
 * is found again.
 */
#include "rules/campaigns/expedition_controller.h"

#include "core/localized_exception.h"
#include "core/parse.h"
#include "engine/log.h"
#include "futures/concurrent_extension.h"
#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/items/random_draw.h"
#include "rules/items/reward.h"
#include "rules/money/info_util.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"

namespace Kelmar::inline Hoardkeep {
namespace {

LocalizedException alreadyOnTheWay() { return LocalizedException("Exception_Expedition_ActiveExpedition"); }
LocalizedException nobodyOnTheWay() { return LocalizedException("Exception_Expedition_NoActiveExpedition"); }

// By this version: a character may have left the game.
bool canBeGiven(const std::vector<std::string>& rewards) {
    // The characters are looked up only to see whether that fails; the result is dropped.
    const Validation<std::size_t> known = [&] {
        const auto finds = RewardDispatcher::decodeRewards(rewards);
        for (const auto& find : finds)
            if (const auto character = as<const CharacterReward>(find))
                characterInfo(character->characterType, character->id);
        return finds.size();
    };
    // An empty list is refused too, as 0 > 0 is false.
    return known.value() > 0;
}

}  // namespace

// Splits each entry into a reward type and its arguments and reads the last argument as the share,
// so an entry needs at least one argument.
std::vector<DrawableReward> ExpeditionInfo::drawableRewards() const {
    std::vector<DrawableReward> pool;
    for (const std::string& entry : rewardList) {
        std::vector<std::string> arguments;
        const auto type = InfoUtil::parseCommand<RewardType>(entry, arguments);
        pool.push_back({RewardDispatcher::decodeReward(type, arguments), parseFloat(arguments.back()).value()});
    }
    return pool;
}

std::vector<Ref<const IReward>> ExpeditionRecord::getRewards() const {
    return RewardDispatcher::decodeRewards(rewards);
}

ExpeditionInfoManager::ExpeditionInfoManager() : ExcelConfigInfoManager(&ExpeditionInfo::rarity) {}

// Only the index of the given record counts: the stamp goes onto whatever offer has that place
// now, and the stamp alone makes it the active one.
Validation<bool> ExpeditionController::startExpedition(const ExpeditionRecord& record) {
    if (activeExpeditionSeq->hasContent()) return alreadyOnTheWay();
    updateExpedition(record.index, [](ExpeditionRecord& taken) { taken.startTime_ = SynchronizedTime::now(); });
    return true;
}

Ref<Future<bool>> ExpeditionController::speedupExpedition(int seconds) {
    if (!activeExpeditionSeq->hasContent()) return Future<>::failure<bool>(nobodyOnTheWay());
    const auto shown = Service<IAdService>::get().showRewardedAd(AdPlacementID::EXPEDITION_SPEEDUP);
    return shown->map([this, seconds](bool watched) {
        // Looked up again, as the expedition may have been redeemed while the advertisement ran.
        const auto expedition = activeExpeditionSeq->tryGetContent();
        if (!watched || !expedition) return watched;
        // Cuts add up: two of 1800 seconds bring the end of a one-hour trip down to its start, and
        // expiryTime lets it go no lower.
        updateExpedition((*expedition)->index, [seconds](ExpeditionRecord& record) {
            record.speedup = record.speedup + TimeSpan::fromSeconds(seconds);
        });
        return watched;
    });
}

Validation<bool> ExpeditionController::redeemExpedition() {
    const auto expedition = activeExpeditionSeq->tryGetContent();
    if (!expedition) return nobodyOnTheWay();
    std::vector<Validation<Ref<const IReward>>> given;
    std::vector<std::string> left;
    for (const auto& find : (*expedition)->getRewards()) {
        given.push_back(RewardDispatcher::dispatch(find));
        if (given.back().hasException()) left.push_back(find->encode());
    }
    // Only what failed is kept, so another try can't hand out the rest twice. If the second of
    // three finds fails, the record holds that one alone and stays active.
    if (!left.empty()) {
        updateExpedition((*expedition)->index, [&left](ExpeditionRecord& record) { record.rewards = left; });
        return ConcurrentExtension::batch(given);
    }
    // Comes before the event, so that its listeners already find the new offers.
    spawnExpedition();
    onRedeemExpedition.fire();
    return true;
}

Validation<bool> ExpeditionController::refreshExpedition() {
    // A draw replaces the whole list and would take the running expedition with it.
    if (activeExpeditionSeq->hasContent()) return alreadyOnTheWay();
    spawnExpedition();
    return true;
}

void ExpeditionController::spawnExpedition() {
    const auto& routes = ExpeditionInfoManager::instance()->allValues();
    std::vector<Record> offers;
    // Without its table the game goes on, and nobody leaves.
    for (int index = 0; index < expeditionPerSpawn && !routes.empty(); ++index) {
        // Each draw is made from the full table, so two offers may have the same rarity.
        const auto& info = RandomPoolDrawer::drawRandom(routes, &ExpeditionInfo::probability);
        const auto offer = std::make_shared<ExpeditionRecord>();
        offer->rarity = info->rarity;
        offer->index = index;
        offer->rewards = drawReward(*info);
        offer->duration = getTime(*info);
        offers.push_back(offer);
    }
    records_->replaceWith(offers);
}

std::vector<std::string> ExpeditionController::drawReward(const ExpeditionInfo& info) {
    std::vector<std::string> rewards;
    for (const DrawableReward& drawn :
         RandomPoolDrawer::drawRandomMultiple(info.drawableRewards(), &DrawableReward::probability, info.rewardCount))
        rewards.push_back(drawn.reward->encode());
    return rewards;
}

TimeSpan ExpeditionController::getTime(const ExpeditionInfo& info) {
    const int variation = stringToSeconds(info.durationVariation);
    // The range is centred on the duration: "1h" with a variation of "10m" gives 3600 - 600 = 3000
    // seconds plus a draw below 1200.
    return TimeSpan::fromSeconds(stringToSeconds(info.duration) - variation + rand_.below(2 * variation));
}

// Cuts the text off unit by unit, in the order h, m, s. "1h30m" gives 3600, leaves "30m", adds
// 1800 and ends at 5400 with nothing left.
int ExpeditionController::stringToSeconds(std::string_view timeString) {
    constexpr std::pair<char, int> units[] = {{'h', 3600}, {'m', 60}, {'s', 1}};
    int seconds = 0;
    std::string_view left = timeString;
    for (const auto& [unit, length] : units) {
        const auto end = left.find(unit);
        if (end == std::string_view::npos) continue;
        const auto number = parseInt(left.substr(0, end));
        // The unread rest stays in `left`, which gets it logged below; units read before it still
        // count.
        if (!number) break;
        seconds += *number * length;
        left.remove_prefix(end + 1);
    }
    if (!left.empty() || timeString.empty()) engine::Log::error("Invalid Parameter: " + std::string(timeString));
    return seconds;
}

// Records are shared as const, so a copy is edited and put in the old one's place. Without an
// action an equal copy goes in, just to make watchers look again.
void ExpeditionController::updateExpedition(int index, const std::function<void(ExpeditionRecord&)>& updateAction) {
    const auto changed = std::make_shared<ExpeditionRecord>(*records_->at(index));
    if (updateAction) updateAction(*changed);
    end_.expect(changed->expiryTime());
    records_->update(index, changed);
}

// Whoever watches the expedition looks at it again.
void ExpeditionController::followExpedition() {
    if (const auto expedition = activeExpeditionSeq->tryGetContent()) updateExpedition((*expedition)->index);
}

void ExpeditionController::saveExpeditionDataToLocal(ProfileData& profile) const {
    profile.Expedition.assign(records_->begin(), records_->end());
}

void ExpeditionController::loadExpeditionDataFromLocal(const ProfileData& profile) {
    records_->replaceWith(edited(profile.Expedition, [this, index = 0](ExpeditionRecord& offer) mutable {
        offer.index = index++;
        // Has to come before the rewards are checked: info() looks the rarity up, and a new draw
        // needs its row. Start time and duration stay, so a trip under way goes on.
        if (!ExpeditionInfoManager::instance()->containsKey(offer.rarity)) offer.rarity = {};
        if (!canBeGiven(offer.rewards)) offer.rewards = drawReward(*offer.info());
    }));
    if (records_->count() == 0) spawnExpedition();
    // Started last, because its callback reads the records.
    end_.start();
}

}  // namespace Kelmar::inline Hoardkeep
