// Dragons and managers as screens show them.

#include "game/items/inventory_ui_panel.h"
#include "rules/texts/localization.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// The game's own texts are loaded for every test, as some expectations compare finished strings
// such as "1 min 30 s".
class CharacterViews : public OwnedThings {
protected:
    CharacterViews() { loadGamesOwn<LocalizationInfoManager>(); }
    // A skill of half a minute with a minute's rest, used so many seconds ago.
    static Ref<const CharacterItem> usedBefore(double seconds) {
        const auto item = make<DragonItem>(Guid(), "ember");
        item->lastSkillInvokedTime = SynchronizedTime::now() - TimeSpan::fromSeconds(seconds);
        item->skillDuration = TimeSpan::fromSeconds(30);
        item->cooldownDuration = TimeSpan::fromSeconds(60);
        // Comes last because the state follows from the three times set above.
        item->updateSkillState();
        return item;
    }
};

}  // namespace

TEST_F(CharacterViews, ASkillDrainsAndFillsAgain) {
    CharacterSkillTimerStateElement skill;
    // 18 of 30 seconds are used, so 12 remain and the bar stands at 12/30 = 0.4.
    skill.updateItem(usedBefore(18));
    EXPECT_EQ(skill.read<std::string>("state"), "activated");
    EXPECT_FLOAT_EQ(skill.read<float>("skillFill.fillPercent"), 0.4f);
    EXPECT_DOUBLE_EQ(skill.read<double>("skillTimer.countdown"), 12);
    // 75 seconds are 45 into the rest of 60, and this bar fills instead of draining: 45/60 = 0.75.
    skill.updateItem(usedBefore(75));
    EXPECT_EQ(skill.read<std::string>("state"), "cooldown");
    EXPECT_FLOAT_EQ(skill.read<float>("cooldownFill.fillPercent"), 0.75f);
    EXPECT_FALSE(skill.read<bool>("skillTimer.countdownEnable"));
    // Exactly 30 + 60 seconds: the last moment of the rest already counts as ready.
    skill.updateItem(usedBefore(90));
    EXPECT_EQ(skill.read<std::string>("state"), "ready");
    EXPECT_FALSE(skill.read<bool>("cooldownTimer.countdownEnable"));
}

TEST_F(CharacterViews, TimesLeaveOutWhatIsZero) {
    // 120 seconds lose their "0 s", and 3660 stay 61 minutes because minutes are not turned into
    // hours.
    const std::pair<int, const char*> cases[] = {{45, "45 s"}, {90, "1 min 30 s"}, {120, "2 min"}, {3660, "61 min"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(CharacterSkillTimerStateElement::getTimeString(TimeSpan::fromSeconds(seconds)), text);
}

TEST_F(CharacterViews, TheLastDragonIsNotForSale) {
    const Guid ember = dragon("ember"), frost = dragon("frost");
    purse->setMapID("1");
    InventoryUIPanel::instance()->showPanel(InventoryStateParam(CharacterType::Dragon, 1));
    const CharacterItemElement row(inventory->characterMap->at(ember));
    const auto forSale = [&] {
        // A row that has not written the property counts as for sale, hence the default of true.
        return row.map()->getOrElse("characterState.sellButton.interactable", true).get<bool>();
    };
    EXPECT_TRUE(forSale());
    // The row is made once and kept, so its button has to follow sales and purchases by itself.
    inventory->sellCharacter(frost, 1);
    EXPECT_FALSE(forSale());
    dragon("frost");
    EXPECT_TRUE(forSale());
}
