// The red dots: on the news itself, on the button that leads there, and again after a restart.

#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Badges : public OwnedThings {
protected:
    Badges() {
        // The order of this list is the order of the ids in shown(), so the expected strings
        // depend on it.
        for (const char* id :
             {NotifyController::TREEHOUSE, NotifyController::WORLD_2, NotifyController::GACHA,
              NotifyController::MENU_WORLD, NotifyController::SHOP_SOUL, NotifyController::MENU_SHOP,
              NotifyController::DAILY_MISSION, NotifyController::ACHIEVEMENT, NotifyController::MENU_GOALS})
            badges.emplace_back(id, make<NotifierElement>(id));
        // The controller is a single shared instance, so each test loads empty data first to drop
        // what an earlier one left active.
        news->loadNotifierDataFromLocal({});
    }
    std::string shown() const {
        std::string ids;
        for (const auto& [id, badge] : badges)
            if (badge->enabled()) ids += id + " ";
        return ids;
    }
    void restart() {
        ProfileData profile;
        news->saveNotifierDataToLocal(profile);
        news->resetNotifierData();
        // Nothing may be lit between reset and load; whatever shows afterwards must have come out
        // of the profile.
        EXPECT_EQ(shown(), "");
        news->loadNotifierDataFromLocal(profile);
    }

    const Ref<NotifyController> news = NotifyController::instance();
    std::vector<std::pair<std::string, Ref<NotifierElement>>> badges;
};

}  // namespace

TEST_F(Badges, ShowTheWayToTheNewsUntilAllOfThemAreSeen) {
    news->activateNotifier(NotifyController::GACHA);
    EXPECT_EQ(shown(), "gacha ");
    // WORLD_2 is activated twice but a single deactivation below clears it: activations are not
    // counted.
    for (const char* id : {NotifyController::TREEHOUSE, NotifyController::WORLD_2, NotifyController::WORLD_2})
        news->activateNotifier(id);
    EXPECT_EQ(shown(), "treehouse world_2 gacha menu_world ");
    restart();
    EXPECT_EQ(shown(), "treehouse world_2 gacha menu_world ");
    news->deactivateNotifier(NotifyController::WORLD_2);
    EXPECT_EQ(shown(), "treehouse gacha menu_world ");
    // menu_world goes out with the last news behind it. It stayed lit while treehouse was still
    // on, and gacha does not light it.
    news->deactivateNotifier(NotifyController::TREEHOUSE);
    EXPECT_EQ(shown(), "gacha ");
    // EXPEDITION has no badge in the list, so it shows only through menu_world.
    news->activateNotifier(NotifyController::EXPEDITION);
    EXPECT_EQ(shown(), "gacha menu_world ");
    news->deactivateNotifier(NotifyController::EXPEDITION);
    for (const char* id : {NotifyController::DAILY_MISSION, NotifyController::ACHIEVEMENT}) news->activateNotifier(id);
    news->deactivateNotifier(NotifyController::DAILY_MISSION);
    EXPECT_EQ(shown(), "gacha achievement menu_goals ");
}

TEST_F(Badges, TellOfSoulsInTheShopOnceTheSecondTierIsOpen) {
    const Guid ember = dragon("ember");
    purse->setDragon("1", 1, ember);
    purse->addMoney(CurrencyType::Soft0, 10'000'000);
    inventory->upgradeDragon(ember, GalleryController::UNLOCK_AWAKEN_REQUIRE_LV - 1);
    // No test line activates a notifier here; the badges come from the changes to the dragon and
    // the purse. Seeing shop_soul then clears shop_menu's reason to be lit, but not menu_world.
    EXPECT_EQ(shown(), "menu_world shop_soul menu_shop ");
    restart();
    EXPECT_EQ(shown(), "menu_world shop_soul menu_shop ");
    news->deactivateNotifier(NotifyController::SHOP_SOUL);
    EXPECT_EQ(shown(), "menu_world ");
}
