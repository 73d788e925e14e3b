#include "game/items/reward_views.h"

#include "core/format_text.h"
#include "observable/bulk_change_extension.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {

std::string rewardCount(const IReward& reward) {
    const auto times = [](const auto& amount) { return "x" + toText(amount); };
    const auto days = [](int count) {
        return formatText(LocalizationInfoManager::instance()->getTimerFormatString("Dd"), count);
    };
    switch (reward.type()) {
        case RewardType::Currency: {
            const auto& currency = static_cast<const CurrencyReward&>(reward);
            return times(currency.currencyType == CurrencyType::HardCurrency
                             ? toText(currency.amount)
                             : BigIntHelper::toDisplayString(currency.amount));
        }
        case RewardType::Boost:
            return times(static_cast<const BoostReward&>(reward).amount);
        case RewardType::InstantCash:
            return times(static_cast<const InstantCashReward&>(reward).amount);
        case RewardType::DragonSoul:
            return times(static_cast<const DragonSoulReward&>(reward).amount);
        case RewardType::Chest:
            return times(static_cast<const ChestReward&>(reward).amount);
        case RewardType::Subscription:
            return days(static_cast<const SubscriptionReward&>(reward).duration);
        case RewardType::DailyReward:
            return days(static_cast<const DailyRewardReward&>(reward).quota);
        case RewardType::Character:
        case RewardType::NonConsumable:
            return {};
    }
    throw ArgumentError("There is no reward of the type " + toText(reward.type()));
}

void InstantCashWorth::follow(int duration, const Show& show) {
    const auto tell = [duration, show](const CurrencyType& currency) {
        show(currency, InventoryController::instance()->calculateInstantCash(duration, currency).toString());
    };
    const auto& displayed = InventoryController::instance()->currencyDisplayVar;
    tell(displayed->getValue());
    onCurrencyTypeChange_ = displayed->explicitHandle(tell);
    onIdleCashChange_ = BulkChangeExtension::registerNewValue(
        *IdleCashController::instance()->totalMultipliedIdleCash,
        [displayed, tell](const CurrencyType& currency, const BigIntFloat&, const BigIntFloat&) {
            if (currency == displayed->getValue()) tell(currency);
        });
}

RewardItemInnerElement::RewardItemInnerElement(const Ref<const IReward>& reward) : StateControl(reward->type()) {
    const auto duration = [](int seconds) {
        return "<sprite name=clock3>" + LocalizationResolver::localizeDuration(seconds);
    };
    switch (reward->type()) {
        case RewardType::Currency: {
            const auto& currency = static_cast<const CurrencyReward&>(*reward);
            currencyType_.setCurrentState(currency.currencyType);
            show(SpriteResolver::getSpriteName(currency), rewardCount(currency));
            break;
        }
        case RewardType::Boost: {
            const auto& boost = static_cast<const BoostReward&>(*reward);
            show(SpriteResolver::getSpriteName(boost), duration(boost.duration));
            break;
        }
        case RewardType::InstantCash: {
            const auto& cash = static_cast<const InstantCashReward&>(*reward);
            show(SpriteResolver::getSpriteName(cash), duration(cash.duration));
            worth_.follow(cash.duration, [this](CurrencyType currency, const std::string& amount) {
                currencyType_.setCurrentState(currency);
                amount_ = amount;
            });
            break;
        }
        case RewardType::DragonSoul:
            icon_.setEnabled(false);
            dragonSoul_.setContent(make<DragonSoulItemElement>(static_cast<const DragonSoulReward&>(*reward)));
            content_ = rewardCount(*reward);
            break;
        default:
            show(SpriteResolver::getSpriteName(*reward), rewardCount(*reward));
    }
}

void RewardItemInnerElement::show(const std::string& spriteName, const std::string& content) {
    icon_.setSpriteName(spriteName);
    content_ = content;
}

}  // namespace Kelmar::inline Hoardkeep
