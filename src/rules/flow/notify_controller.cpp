/*
 * Keeps the set of lit notifiers, saves and restores it, and lets three menu notifiers follow the
 * ones they lead to. Loading fills the set and then starts the following; a reset ends it until
 * the next load.
 */
#include "rules/flow/notify_controller.h"

#include "core/process_wide.h"
#include "observable/seq/operators.h"
#include "rules/items/gallery_controller.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

const Ref<NotifyController>& NotifyController::instance() { return singleton<NotifyController>(); }

bool NotifyController::isWorldNotifier(const std::string& id) {
    return id == WORLD_2 || id == PRESTIGE || id == TREEHOUSE || id == EXPEDITION || id == TRAINING_STATION;
}

void NotifyController::activateNotifier(const std::string& id) {
    if (!notifierSet_->contains(id)) notifierSet_->add(id);
}

void NotifyController::deactivateNotifier(const std::string& id) {
    if (notifierSet_->contains(id)) notifierSet_->remove(id);
}

void NotifyController::initialize() {
    const auto follow = [this](const char* menu, const auto& leadsTo) {
        const auto lit = Observable::any(notifierSet_, leadsTo);
        // Sets the present state by hand, since the registration below is for later updates. The
        // menu names go into the same set, but no predicate matches them, so a menu cannot light
        // itself.
        setNotifier(menu, lit->content());
        menuRegs_ += lit->onUpdated().register_([this, menu](int, bool now, bool) { setNotifier(menu, now); });
    };
    follow(MENU_WORLD, isWorldNotifier);
    follow(MENU_SHOP, [](const std::string& id) { return id == SHOP_SOUL; });
    follow(MENU_GOALS, [](const std::string& id) { return id == DAILY_MISSION || id == ACHIEVEMENT; });
    menuRegs_ += GalleryController::instance()->unlockedAwakenVar->explicitHandle([this](Awaken tier) {
        if (tier == Awaken::Awaken1) activateNotifier(SHOP_SOUL);
    });
}

void NotifyController::saveNotifierDataToLocal(ProfileData& data) const {
    // Lit menu names are saved along with the rest; `initialize` sets them afresh after loading.
    data.Notifier.assign(notifierSet_->begin(), notifierSet_->end());
}

void NotifyController::loadNotifierDataFromLocal(const ProfileData& data) {
    for (const std::string& id : data.Notifier) activateNotifier(id);
    initialize();
}

void NotifyController::resetNotifierData() {
    // Comes before the clearing, so that the menu listeners do not change the set while it is
    // being emptied.
    menuRegs_.unregister();
    notifierSet_->clear();
}

}  // namespace Kelmar::inline Hoardkeep
