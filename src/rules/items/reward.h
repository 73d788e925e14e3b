/*
 * Turns rewards between text and objects that can describe, price and give themselves.
 * RewardDispatcher decodes a text into a shared, constant object of one of the structs behind
 * IReward, and encode() leads back to text. The objects hold only figures and ids; titles and
 * pictures are looked up through LocalizationResolver and SpriteResolver when somebody asks.
 * Constructors store what they get unchecked, so two questions stay open until asked:
 * isWorthSomething() whether the reward amounts to anything, and isValid() whether the player can
 * receive it now.
 */
#pragma once

#include "futures/validation.h"
#include "rules/items/inventory_item.h"
#include "rules/money/currency.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {

// One enumerator for each struct below, which returns it from type(). A new kind of reward needs
// both.
enum class RewardType {
    Currency,
    Character,
    Boost,
    InstantCash,
    DragonSoul,
    Chest,
    Subscription,
    DailyReward,
    NonConsumable
};
// The names are listed by hand. An enumerator that is left out here still compiles, but code that
// walks the described names can't find it.
BOOST_DESCRIBE_ENUM(RewardType, Currency, Character, Boost, InstantCash, DragonSoul, Chest, Subscription, DailyReward,
                    NonConsumable)

// Something that the game can hand to the player. It never changes. Tables and saves hold it as a text such as
// "Boost(2,30m,3)".
struct IReward {
    // Rewards are shared as Ref<const IReward>, so one may be deleted through the base. Its
    // strings and BigInt need the virtual destructor.
    virtual ~IReward() = default;
    virtual RewardType type() const = 0;
    virtual std::string localizedTitle() const = 0;
    // Characters, boosts and instant cash keep this fallback. The other kinds have a text of their
    // own.
    virtual std::string localizedDescription() const { return localizedTitle(); }
    virtual std::string encode() const = 0;
    virtual std::string spriteName() const = 0;
    virtual std::string amountText() const { return {}; }    // such as "x3"; empty where there is only one
    virtual std::string durationText() const { return {}; }  // of boosts and instant cash, for each of them
    // False for figures that would give nothing, such as an amount of 0. Such an object can still
    // be built and encoded.
    virtual bool isWorthSomething() const = 0;
    // Only SubscriptionReward and NonConsumableReward override this, because only they depend on
    // what the player already has.
    virtual bool isValid() const { return true; }  // a running subscription or a bought product can't be given again
    // It is const: giving changes the player's state and not the reward, so one object can be
    // given several times. A failure comes back in the Validation.
    virtual Validation<bool> give() const = 0;
};

struct CurrencyReward final : IReward {
    // Money is a BigInt because it outgrows an int. The other kinds count in plain ints.
    CurrencyReward(CurrencyType currencyType, BigInt amount) : currencyType(currencyType), amount(std::move(amount)) {}
    RewardType type() const override { return RewardType::Currency; }
    std::string localizedTitle() const override { return LocalizationResolver::localizedCurrencyType(currencyType); }
    std::string localizedDescription() const override;
    std::string localizedSpriteText() const;  // the currency's picture and the amount
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSpriteName(*this); }
    std::string amountText() const override;
    bool isWorthSomething() const override { return amount > 0; }
    Validation<bool> give() const override;

    CurrencyType currencyType;
    BigInt amount;
};

struct CharacterReward final : IReward {
    CharacterReward(CharacterType characterType, std::string id) : characterType(characterType), id(std::move(id)) {}
    RewardType type() const override { return RewardType::Character; }
    std::string localizedTitle() const override { return LocalizationResolver::localizeCharacter(characterType, id); }
    std::string encode() const override;
    std::string spriteName() const override;
    bool isWorthSomething() const override;
    Validation<bool> give() const override;

    // The kind picks the table and the id picks the entry, so neither names a character alone.
    // Titles are looked up with both.
    CharacterType characterType;
    std::string id;  // in the table of its kind
};

struct BoostReward final : IReward {
    // Three ints in a row, so swapped arguments still compile. BoostReward(2, 1800, 3) is three
    // boosts that each double for 30 minutes, 30 * 60 seconds.
    BoostReward(int multiplier, int duration, int amount)
        : multiplier(multiplier), duration(duration), amount(amount) {}
    RewardType type() const override { return RewardType::Boost; }
    // The title tells the multiplier and the duration of one boost. How many there are is left to
    // amountText().
    std::string localizedTitle() const override { return LocalizationResolver::localizeBoost(multiplier, duration); }
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSpriteName(*this); }
    std::string amountText() const override { return "x" + toText(amount); }
    std::string durationText() const override { return LocalizationResolver::localizeDuration(*this); }
    // All three figures must count: a multiplier of 1 changes nothing, so BoostReward(1, 1800, 3)
    // is worth nothing although it has a duration and an amount.
    bool isWorthSomething() const override { return multiplier > 1 && duration > 0 && amount > 0; }
    Validation<bool> give() const override;

    int multiplier, duration, amount;  // the duration in seconds
};

struct InstantCashReward final : IReward {
    // The duration is that of one piece: InstantCashReward(7200, 2) is two pieces of two hours
    // each, not two hours in all.
    InstantCashReward(int duration, int amount) : duration(duration), amount(amount) {}
    RewardType type() const override { return RewardType::InstantCash; }
    std::string localizedTitle() const override { return LocalizationResolver::localizeInstantCash(duration); }
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSpriteName(*this); }
    std::string amountText() const override { return "x" + toText(amount); }
    std::string durationText() const override { return LocalizationResolver::localizeDuration(*this); }
    bool isWorthSomething() const override { return duration > 0 && amount > 0; }
    Validation<bool> give() const override;

    int duration, amount;  // seconds of idle income, and how many of them
};

struct DragonSoulReward final : IReward {
    // The index comes before the amount, and both are ints. What the index means depends on the
    // soul type.
    DragonSoulReward(SoulType soulType, int index, int amount) : soulType(soulType), index(index), amount(amount) {}
    RewardType type() const override { return RewardType::DragonSoul; }
    std::string localizedTitle() const override { return LocalizationResolver::localizeDragonSoul(soulType, index); }
    std::string localizedDescription() const override;
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSpriteName(*this); }
    std::string amountText() const override { return "x" + toText(amount); }
    bool isWorthSomething() const override;
    Validation<bool> give() const override;
    // `index` is the rarity for general souls only, so whoever needs a rarity asks here instead of
    // reading the field.
    int rarity() const;

    SoulType soulType;
    int index;  // a dragon's `dragonIndex`, or the rarity of general souls
    int amount;
};

struct ChestReward final : IReward {
    ChestReward(ChestTier tier, int amount) : tier(tier), amount(amount) {}
    RewardType type() const override { return RewardType::Chest; }
    std::string localizedTitle() const override { return LocalizationResolver::localizedChest(tier); }
    std::string localizedDescription() const override;
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSpriteName(*this); }
    std::string amountText() const override { return "x" + toText(amount); }
    // Only the amount counts; every tier is worth something.
    bool isWorthSomething() const override { return amount > 0; }
    Validation<bool> give() const override;

    ChestTier tier;
    int amount;
};

struct SubscriptionReward final : IReward {
    SubscriptionReward(SubscriptionType subscriptionType, int duration)
        : subscriptionType(subscriptionType), duration(duration) {}
    RewardType type() const override { return RewardType::Subscription; }
    std::string localizedTitle() const override {
        return LocalizationResolver::localizedSubscription(subscriptionType);
    }
    std::string localizedDescription() const override {
        return LocalizationResolver::localizedSubscriptionDescription(subscriptionType);
    }
    std::string encode() const override;
    // Subscriptions, daily rewards and products use the small pictures, where the kinds above use
    // getSpriteName().
    std::string spriteName() const override { return SpriteResolver::getSmallSpriteName(*this); }
    std::string amountText() const override;
    bool isWorthSomething() const override { return duration > 0; }
    // This is apart from isWorthSomething(): seven more days of a running subscription are worth
    // something and yet can't be given.
    bool isValid() const override;
    Validation<bool> give() const override;

    SubscriptionType subscriptionType;
    // Boosts and instant cash count seconds, so a week is 7 here but would be 604800 there. Don't
    // pass one on as the other.
    int duration;  // days
};

struct DailyRewardReward final : IReward {
    DailyRewardReward(DailyRewardType dailyRewardType, int quota) : dailyRewardType(dailyRewardType), quota(quota) {}
    RewardType type() const override { return RewardType::DailyReward; }
    std::string localizedTitle() const override { return LocalizationResolver::localizedDailyReward(dailyRewardType); }
    std::string localizedDescription() const override {
        return LocalizationResolver::localizedDailyRewardDescription(dailyRewardType);
    }
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSmallSpriteName(*this); }
    std::string amountText() const override;
    // The quota is the only figure, and 0 or less gives nothing.
    bool isWorthSomething() const override { return quota > 0; }
    Validation<bool> give() const override;

    DailyRewardType dailyRewardType;
    int quota;
};

struct NonConsumableReward final : IReward {
    // Explicit, so that a plain string never turns into a reward unnoticed. There is no count, and
    // amountText() stays empty as in the base.
    explicit NonConsumableReward(std::string id) : id(std::move(id)) {}
    RewardType type() const override { return RewardType::NonConsumable; }
    std::string localizedTitle() const override { return LocalizationResolver::localizedNonConsumable(id); }
    std::string localizedDescription() const override {
        return LocalizationResolver::localizedNonConsumableDescription(id);
    }
    std::string encode() const override;
    std::string spriteName() const override { return SpriteResolver::getSmallSpriteName(*this); }
    bool isWorthSomething() const override;
    bool isValid() const override;
    Validation<bool> give() const override;

    std::string id;  // of the product
};

// Reads rewards and hands them out. What was handed out waits in the receipt popup until a screen shows it.
struct RewardDispatcher {
    // A text that is no reward fails.
    static Ref<const IReward> decodeReward(const std::string& text);
    // For a text that is already taken apart: RewardType::Boost with "2", "30m" and "3" in place
    // of "Boost(2,30m,3)".
    static Ref<const IReward> decodeReward(RewardType type, const std::vector<std::string>& arguments);
    static std::vector<Ref<const IReward>> decodeRewards(const std::vector<std::string>& texts);
    // For callers that need one kind and its fields. The text is decoded first, so one that is no
    // reward fails there. A proper reward of another kind fails in the cast: asking for a
    // ChestReward with "Boost(2,30m,3)" throws TypeCastError. The result is therefore never null.
    template <class T>
    static Ref<const T> decodeRewardAs(const std::string& text) {
        if (const auto reward = as<const T>(decodeReward(text))) return reward;
        throw TypeCastError(text + " is no " + typeName(typeid(T)));
    }

    // Asks the reward's own override. It says nothing about worth, so a reward of amount 0 can
    // pass.
    static bool isValid(const IReward& reward) { return reward.isValid(); }
    static bool isValid(const std::vector<Ref<const IReward>>& rewards);

    // Takes the shared Ref and not a plain reference, since the reward has to live on until the
    // receipt popup has shown it.
    static Validation<Ref<const IReward>> dispatch(const Ref<const IReward>& reward);
    // All of them, whatever fails in between. The first error is the result's.
    static Validation<bool> dispatch(const std::vector<Ref<const IReward>>& rewards);
};

}  // namespace Kelmar::inline Hoardkeep
