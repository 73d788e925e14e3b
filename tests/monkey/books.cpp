/*
 * Keeps books on a running game and logs an error when money appears or disappears without a
 * reason. Listeners on the player's records add up what happens during a frame, and look() checks
 * the sums at each update and clears them. Money from the towers is followed from floor to
 * elevator to bank to player, and has to come out at zero. Other changes of a currency have to go
 * with a change in what the player owns or has claimed.
 */
#include "tests/monkey/books.h"

#include "engine/log.h"
#include "engine/script.h"
#include "game/account/played_advertisements.h"
#include "observable/bulk_change_extension.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/game_run.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/save_steps.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;

// These are the places where money can be between a floor and the bank. Moving it from one to
// another leaves the sum as it is.
BigInt underWay(const ElevatorRecord& elevator) {
    return elevator.elevatorCurrentMoney + elevator.warehouseCurrentMoney + elevator.warehouseMoneyTransporting;
}

// What the player has beside money, as a text.
struct Possessions {
    std::string goods;
    std::string claims;  // how far everything is that gives rewards

    bool operator==(const Possessions&) const = default;

    static Possessions now() {
        ProfileData data;
        // The snapshot is taken from the data that would be saved, so it sees the same state as a
        // save would.
        SaveSteps::saving(data);
        Possessions all;
        const auto write = [](std::string& text, const auto&... parts) {
            ((text += writeJson(parts, saveRules()) + "\n"), ...);
        };
        write(all.goods, data.Inventory, data.Boost, data.Expedition, data.Treehouse, data.GachaRecord, data.Collection,
              data.UnlockedAwaken, data.Chest, data.Accessories, data.Prestige, data.ProductBought, data.Subscription,
              data.ForeverMultiplier, data.Talent, data.PackageRecord, data.DailyReward);
        // From here on single fields are picked. Worlds, floors, banks and elevators also hold
        // sums that change while the towers work, and including those would make nearly any two
        // snapshots differ.
        for (const auto& world : data.Worlds) write(all.goods, world->unlocked);
        for (const auto& floor : data.Floors)
            write(all.goods, floor->status, floor->startUnblockTime, floor->unblockDuration);
        for (const auto& bank : data.Banks) write(all.goods, bank->level);
        for (const auto& elevator : data.Elevators) write(all.goods, elevator->level);
        write(all.claims, data.DailyLimit, data.BountyMission, data.Achievement, data.MainMission, data.DailyMission,
              data.TutorialProgress, data.CommunityRecord);
        return all;
    }
};

class Books {
public:
    Books() {
        const auto& profile = *UserProfileController::instance();
        registrations_ += BulkChangeExtension::registerUpdateOnly(
            *profile.floorRecordMap,
            [this](const StringIntPair&, const Ref<const FloorRecord>& now, const Ref<const FloorRecord>& old) {
                // Only a loss counts, since a floor gains by producing. If 30 are taken, this adds
                // -30, and the elevator that receives them brings the sum back to 0.
                if (now->currentMoney < old->currentMoney) inCages_ += now->currentMoney - old->currentMoney;
            });
        registrations_ += BulkChangeExtension::registerUpdateOnly(
            *profile.elevatorRecordMap,
            [this](const std::string&, const Ref<const ElevatorRecord>& now, const Ref<const ElevatorRecord>& old) {
                const BigInt gain = underWay(*now) - underWay(*old);
                // A gain must have come from a floor. A loss went to the bank, where the boost
                // applies: 100 less at a multiplier of 2 adds 200 to what the player is still
                // owed.
                gain > 0 ? inCages_ += gain : delivered_ -= gain * Boosts::instance()->getCurrentMultiplier();
            });
        registrations_ += BulkChangeExtension::registerUpdateOnly(
            *profile.worldRecordMap,
            [this](const std::string&, const Ref<const WorldRecord>& now, const Ref<const WorldRecord>& old) {
                // Less saved cash means that it was collected, which later explains a gain without
                // any other change.
                collected_ |= now->savedIdleCash < old->savedIdleCash;
            });
        registrations_ += UserProfileController::instance()->onEarnMoney().register_(
            [this](CurrencyType currency, const BigInt& amount) {
                // The currency listener below adds the same amount, so what the towers earn
                // cancels out, whichever of the two is called first.
                changes_[currency] -= amount;
                // Some floors pay the player at once, without anybody to carry it.
                if (delivered_ > 0) delivered_ -= amount;
            });
        registrations_ += BulkChangeExtension::registerUpdateOnly(
            *profile.currencyMap, [this](CurrencyType currency, const BigInt& now, const BigInt& old) {
                changes_[currency] += now - old;
                if (now < 0) Log::error("The books: the player has " + now.str() + " " + toText(currency));
            });
        // Credits from outside have no counterpart in the game, so they are taken out of the sum
        // beforehand.
        registrations_ += PlayedAdvertisements::instance()->onOfferwallCredited.register_(
            [this](int credits) { changes_[CurrencyType::HardCurrency] -= credits; });
        registrations_ += GameRun::instance()->onUpdate.register_([this](float) { look(); });
    }

private:
    void look() {
        // Up to this state the records are still being set up, and their changes are no deals.
        // What has been gathered is dropped.
        if (DevStateMachine::instance()->currentState() <= HoardkeepState::BattleInitialization) return begin();
        // Both sides of a transfer have to happen within the same frame; a remainder is an error
        // at once and is not carried over.
        if (inCages_ != 0 || delivered_ != 0)
            Log::error("The books: " + inCages_.str() + " too much in elevators, " + delivered_.str() +
                       " never arrived at the bank");
        std::string deals;
        bool paid = false, got = false;
        for (const auto& [currency, change] : changes_) {
            if (change != 0) deals += " " + toText(currency) + " " + change.str();
            paid |= change < 0;
            got |= change > 0;
        }
        const bool deal = paid || got;
        // The countdown runs in frames without a deal. Starting from 60, the 61st such frame
        // renews the snapshot, so that an old change of goods does not excuse a much later
        // payment.
        if (deal || --untilNext_ < 0) {
            const Possessions now = Possessions::now();
            if (deal) Log::info("The books:" + deals);
            // Changing one currency into another is a reason of its own.
            if ((paid && !got && now.goods == before_.goods) || (got && !paid && !collected_ && now == before_))
                Log::error("The books: nothing else has changed with" + deals);
            before_ = now;
            untilNext_ = 60;
        }
        clear();
    }

    void begin() {
        clear();
        // Zero makes the first frame without a deal take a snapshot, which replaces the one from
        // before the setup.
        untilNext_ = 0;
    }

    void clear() {
        changes_.clear();
        inCages_ = delivered_ = 0;
        collected_ = false;
    }

    std::map<CurrencyType, BigInt> changes_;  // in this frame, beside what the towers earn
    BigInt inCages_;                          // more than was taken from the floors
    BigInt delivered_;                        // to the bank, and not yet paid to the player
    bool collected_ = false;                  // what a world had earned by itself
    Possessions before_ = Possessions::now();
    int untilNext_ = 0;  // frames
    // As the last member this is destroyed first, before the values that the listeners write to.
    RegistrationGroup registrations_;
};

}  // namespace

void addBookVerb() {
    engine::Script::add("books", [](std::string_view) -> engine::Script::Waiting {
        // The static keeps the books alive after the verb has returned. Calling the verb again
        // replaces them, and the new books start with empty sums.
        static ProcessWide<Ref<Books>> current;
        *current = std::make_shared<Books>();
        return [] { return true; };
    });
}

}  // namespace Kelmar::inline Hoardkeep
