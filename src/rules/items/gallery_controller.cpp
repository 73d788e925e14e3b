/*
 * Keeps the player's lasting progress with dragons and derives talent factors from it. Dragons
 * added to the inventory flow into the collection through a registration made in the constructor.
 * Talent records are created when a dragon's talents are first asked for, and filtered maps and
 * running sums are built on top of them. Loading replaces this state and then sets up the notifier
 * and the watch on dragon levels, which resetting drops again. The inventory has to be filled
 * before loading, since its dragons may be read there.
 */
#include "rules/items/gallery_controller.h"

#include "engine/log.h"
#include "observable/map/operators.h"
#include "observable/map/reconcile.h"
#include "observable/monitors.h"
#include "rules/flow/notify_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/cost_handler.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Key = DragonTalentRecord::Key;
using Record = Ref<const DragonTalentRecord>;

// The share of one record: an increment of 0.05 at level 4 gives 0.2.
double buffOf(const Key&, const Record& talent) { return double{talent->increment()} * talent->level; }

const Ref<InventoryController>& inventory() { return InventoryController::instance(); }

}  // namespace

Ref<const DragonTalentInfo> DragonTalentRecord::info() const {
    return DragonTalentInfoManager::instance()->get(type, tier);
}
const std::vector<std::string>& DragonTalentRecord::levelUpCost() const {
    // The current level is the index of the next step's cost: level 0 reads costs[0]. At the
    // highest level there is no entry, and at() throws.
    return info()->costs.at(static_cast<std::size_t>(level));
}

GalleryController::GalleryController()
    : collection_(make<ObservableSet<std::string>>()),
      talentRecords_(make<KeyedSet<Key, Record>>(&DragonTalentRecord::tripletKey)),
      talentValues_(make<MutableMap<int, TalentBuffs>>()),
      unlockedAwaken_(make<Variable<Awaken>>(Awaken::Awaken0)),
      collectionSet(collection_),
      talentRecordMap(talentRecords_),
      talentValueDict(talentValues_),
      unlockedAwakenVar(unlockedAwaken_) {
    // resetGalleryData leaves this registration alone, so dragons of the next profile are
    // collected too.
    collectionReg_ = inventory()->dragonMap->onAdded().register_(
        [this](const Guid&, const Ref<const DragonItem>& dragon) { collect(*dragon); });
}

void GalleryController::collect(const DragonItem& dragon) {
    // Skipping known ids means that onAdded, and with it the gallery notice, comes only for a
    // dragon that is new to the collection.
    if (!collection_->contains(dragon.id)) collection_->add(dragon.id);
}

// Talents

GalleryController::TalentMap GalleryController::getTalentMap(int dragonIndex) {
    TalentMap& talents = talentRecordGroup_[dragonIndex];
    // The filtered map is made once for each dragon and then reused.
    if (!talents)
        talents = Observable::filterBy(
            talentRecords_, [dragonIndex](const Record& talent) { return talent->dragonIndex == dragonIndex; });
    // A copy, not the reference: adding records below may lead listeners to ask for another
    // dragon, which changes talentRecordGroup_.
    const TalentMap map = talents;
    const auto& infos = DragonTalentInfoManager::instance()->allValues();
    // Whoever hears of the first one may ask for them again, before the map has got it.
    if (map->count() == 0 && !talentRecords_->containsKey({infos.at(0)->type, infos.at(0)->tier, dragonIndex}))
        for (const auto& info : infos) {
            // One record for each row of the talent table, starting at level 0.
            const auto talent = std::make_shared<DragonTalentRecord>();
            talent->type = info->type;
            talent->tier = info->tier;
            talent->dragonIndex = dragonIndex;
            talentRecords_->add(talent);
        }
    return map;
}

float GalleryController::getTalentBuff(DragonTalentType type, int dragonIndex) {
    const TalentMap talents = getTalentMap(dragonIndex);
    // The sums are kept for each dragon by talent type. The adding and subtracting functions let
    // them follow a changed record without summing up everything again.
    if (!talentValues_->containsKey(dragonIndex))
        talentValues_->add(
            dragonIndex,
            Observable::consolidate(
                talents, [](const Key&, const Record& talent) { return talent->type; }, buffOf,
                [](double sum, const Key& key, const Record& talent) { return sum + buffOf(key, talent); },
                [](double sum, const Key& key, const Record& talent) { return sum - buffOf(key, talent); }));
    // Tiers of a type add up before the 1: shares of 0.2 and 0.1 give 1.3, from which
    // levelCostFactor makes 0.7 for CostReduction.
    return static_cast<float>(1 + talentValues_->at(dragonIndex)->getOrElse(type, 0));
}

int GalleryController::getTalentLevel(DragonTalentType type, int tier, int dragonIndex) const {
    // Needs an existing record, either loaded or created by getTalentMap for this dragon.
    return talentRecords_->at({type, tier, dragonIndex})->level;
}

int GalleryController::getTotalTalentLevel() const {
    int total = 0;
    for (const auto& [key, talent] : *talentRecords_) total += talent->level;
    return total;
}

void GalleryController::levelUpTalent(DragonTalentType type, int tier, int dragonIndex) {
    const Key key{type, tier, dragonIndex};
    const Record talent = talentRecords_->at(key);
    // Has to come before levelUpCost, which has no entry for the highest level.
    if (talent->level >= talent->maxLevel()) return;
    CostHandler::purchase(CostHandler::decodeCosts(talent->levelUpCost(), dragonIndex), [&] {
        engine::guarded(this, [&] { talentRecords_->update(key, [](DragonTalentRecord& raised) { ++raised.level; }); });
        // Comes after the update, so that the refresh meets the raised level.
        inventory()->refreshDragons();
        return true;
    });
}

// The second tier

void GalleryController::unlockAwaken() {
    const auto highest = inventory()->dragonAwakenMaxLevelMap->at(Awaken::Awaken0);
    // Once the tier is open this returns early, so the notice isn't repeated. The test for an
    // empty map guards at(0) below.
    if (unlockedAwaken_->getValue() != Awaken::Awaken0 || highest->count() == 0) return;
    if (highest->at(0)->level < UNLOCK_AWAKEN_REQUIRE_LV) return;
    unlockedAwaken_->setValue(Awaken::Awaken1);
    NotifyController::instance()->activateNotifier(NotifyController::TRAINING_STATION);
}

// Saving and loading

void GalleryController::saveGalleryDataToLocal(ProfileData& profile) const {
    // The lists below are appended to, so the profile should come with empty ones.
    profile.UnlockedAwaken = static_cast<int>(unlockedAwaken_->getValue());
    for (const std::string& id : *collection_) profile.Collection.push_back(id);
    for (const auto& [key, talent] : *talentRecords_) profile.Talent.push_back(talent);
}

void GalleryController::loadGalleryDataFromLocal(const ProfileData& profile) {
    // Dropped first and registered again at the very end, so that filling the collection from a
    // save raises no gallery notice.
    notifierReg_ = {};
    unlockedAwaken_->setValue(profile.UnlockedAwaken > 0 ? Awaken::Awaken1 : Awaken::Awaken0);
    Observable::replaceAll(collection_, firstOfEach(profile.Collection, std::identity()));
    // A save without a collection gets one from the dragons that are owned now.
    if (collection_->count() == 0)
        for (const auto& [id, dragon] : *inventory()->dragonMap) collect(*dragon);
    auto talents = profile.Talent;
    // Must come before the clamping, because maxLevel() dereferences info().
    std::erase_if(talents, [](const Record& talent) { return !talent->info(); });  // of another version
    // The first record of a key wins. A level of 12 where the table has 10 costs becomes 10.
    talents = edited(firstOfEach(talents, [](const Record& talent) { return talent->tripletKey(); }),
                     [](DragonTalentRecord& talent) { talent.level = std::clamp(talent.level, 0, talent.maxLevel()); });
    Observable::replaceAll(talentRecords_, talents);

    unlockAwakenReg_ =
        Observable::onAnyChange(*inventory()->dragonAwakenMaxLevelMap->at(Awaken::Awaken0), [this] { unlockAwaken(); });
    // The loaded dragons may already be at the required level, so this doesn't wait for a change.
    unlockAwaken();
    notifierReg_ = collection_->onAdded().register_(
        [](int, const std::string&) { NotifyController::instance()->activateNotifier(NotifyController::GALLERY); });
}

void GalleryController::resetGalleryData() {
    notifierReg_ = {};  // the next profile's dragons are no news
    unlockAwakenReg_ = {};
    unlockedAwaken_->setValue(Awaken::Awaken0);
    collection_->clear();
    // The filtered maps and sums may stay, as they are built on these records. getTalentMap
    // creates new records once a dragon's map is empty.
    talentRecords_->clear();
}

}  // namespace Kelmar::inline Hoardkeep
