// The training station, with a player who comes and goes.

#include "game/items/training_station_ui_panel.h"

#include "game/items/portrait_popup_ui_panel.h"
#include "game/items/roster_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Starts with six embers, whose ids are kept in the order they were added, and with the panel
// open. The tests tap through the callbacks in the panel's model and read the results from the
// same model or from the inventory.
class TrainingStation : public OwnedThings {
protected:
    TrainingStation() {
        for (int i = 0; i < 6; ++i) embers.push_back(dragon("ember"));
        call(panel, "dragonList.scrollGetItemCountCallback", {20});  // what the view tells when it is shown
        panel.showPanel();
    }

    static void call(const Element& model, const std::string& input, const Arguments& arguments = {}) {
        model.map()->at(input).get<OnElementCallback>()({}, arguments);
    }
    void tap(const std::string& button) { call(panel, button + ".leftClickCallback"); }
    static Ref<RowList> rows(const PropertySource& model, const std::string& list) {
        return model.at(list).get<Ref<RowList>>();
    }
    Ref<RowList> dragons() const { return rows(*panel.map(), "dragonList.list"); }
    void tapDragon(int row) { dragons()->at(row)->at("leftClickCallback").get<OnElementCallback>()({}, {}); }
    std::string picked() const { return panel.read<std::string>("confirmButton.count"); }
    // The first dragon of the roster is the ember.
    void awakenEmbers() {
        // The order matters: first the mode, then the dragon to awaken, which is chosen in the
        // roster popup, and only then the automatic choice of the others that are needed with it.
        tap("awakenButton");
        tap("selectDragon");
        const auto ember = rows(*RosterPopupUIPanel::instance()->map(), "GachaList.list")->at(0);
        // Each entry of the roster holds a list of its own, so the ember is the first item of the
        // first entry.
        rows(*ember, "list")->at(0)->at("leftClickCallback").get<OnElementCallback>()({}, {});
        tap("autoSelectButton");
        tap("confirmButton");
    }
    static bool introduced() { return PortraitPopupUIPanel::instance()->enabled(); }

    std::vector<Guid> embers;
    TrainingStationUIPanel& panel = *TrainingStationUIPanel::instance();
};

}  // namespace

TEST_F(TrainingStation, ADragonShowsThePlaceOfItsPick) {
    const auto picks = make<ObservableSet<Guid>>();
    SelectDragonUIIcon icon(*inventory->dragonMap->at(embers[1]), picks);
    const auto shown = [&icon] {
        return std::pair(icon.isSelected(), icon.read<std::string>("selectedOverlay.count"));
    };
    EXPECT_EQ(shown(), std::pair(false, std::string("0")));
    // The overlay shows the place in the order of picking, counted from 1, and 0 for a dragon that
    // isn't picked. The second pick shows 2 and moves up to 1 when the first is taken back.
    picks->add(embers[0]);
    picks->add(embers[1]);
    EXPECT_EQ(shown(), std::pair(true, std::string("2")));
    picks->remove(embers[0]);
    EXPECT_EQ(shown(), std::pair(true, std::string("1")));
    // The icon changes the set it was given, so a tap on a picked dragon takes it out again.
    icon.toggleOverlay();
    EXPECT_FALSE(icon.isSelected());
}

TEST_F(TrainingStation, ForgetsWhoWasPickedWhenThePlayerLeaves) {
    tap("transformationButton");
    tapDragon(0);
    tapDragon(1);
    EXPECT_EQ(picked(), "2");
    panel.hidePanel();
    purse->setDragon("1", 1, embers[0]);  // is at work from now on
    panel.showPanel();
    tap("transformationButton");
    EXPECT_EQ(picked(), "0");
    // Six embers less the one at work. Those five are then chosen and give one soul each, and the
    // one at work remains.
    EXPECT_EQ(dragons()->count(), 5);
    tap("autoSelectButton");
    tap("confirmButton");
    EXPECT_EQ(inventory->dragonMap->count(), 1);
    EXPECT_EQ(inventory->getSpecificSoulItemCount(1), 5);
}

TEST_F(TrainingStation, NobodyWhoHasLearnedSomethingGoesUnasked) {
    purse->addMoney(CurrencyType::Soft0, 20);
    purse->setDragon("1", 1, embers[3]);
    // The ember learns while it holds the floor and is then replaced there, so it can be picked
    // again with its new level.
    inventory->upgradeDragon(embers[3], 1);
    purse->setDragon("1", 1, dragon("ember"));  // who stays
    const ConfirmationPopupUIPanel& question = *ConfirmationPopupUIPanel::instance();
    tap("transformationButton");
    tap("autoSelectButton");
    // Six idle dragons are picked and the seventh is at work. Cancelling keeps all 7 and the
    // choice too, since the second round confirms without picking again. After the yes, only the
    // one at work is left.
    for (const auto& [answer, left] : {std::pair("cancelButton", 7), {"confirmButton", 1}}) {
        tap("confirmButton");
        EXPECT_TRUE(question.enabled());
        EXPECT_EQ(inventory->dragonMap->count(), 7);
        call(question, std::string(answer) + ".leftClickCallback");
        EXPECT_EQ(inventory->dragonMap->count(), left);
    }
}

TEST_F(TrainingStation, HasTenSlotsForSoulsAndShowsTheFilledOnes) {
    tap("transformationButton");
    const auto slots = rows(*panel.map(), "soulList.list");
    // Writes one mark for each slot, x for a filled one and a dot for an empty one, so the text
    // shows the number of slots and their order together.
    const auto shown = [&] {
        std::string all;
        for (int i = 0; i < slots->count(); ++i)
            all += slots->at(i)->at(BinderProperty::enabledProperty).get<bool>() ? 'x' : '.';
        return all;
    };
    for (const int row : {0, 1, 2}) tapDragon(row);
    EXPECT_EQ(shown(), "xxx.......");
    // Taking back the first pick closes the gap: the other two move up, and no hole stays in
    // front.
    tapDragon(0);
    EXPECT_EQ(shown(), "xx........");
}

TEST_F(TrainingStation, ShowsTheAwakenedDragonToWhoeverStays) {
    awakenEmbers();
    EXPECT_EQ(inventory->dragonIdGroup->at("ember_proud")->count(), 1);
    // Five of the six embers become one awakened dragon, which leaves it and a single ember. The
    // inventory changes at once, and only the introduction waits for the animation.
    EXPECT_EQ(inventory->dragonMap->count(), 2);
    // Nothing after 44 steps and the popup after 46, so the introduction comes with one of the two
    // steps between.
    steps(44);
    EXPECT_FALSE(introduced());
    steps(2);
    EXPECT_TRUE(introduced());
}

TEST_F(TrainingStation, LeavingEndsTheAnimation) {
    awakenEmbers();
    steps(10);
    panel.hidePanel();
    // 10 and 50 steps are more than the 46 after which the popup would be open if the player had
    // stayed. Hiding the panel must stop what is still to come.
    steps(50);
    EXPECT_FALSE(introduced());
}

TEST_F(TrainingStation, ATalentOpensWhenTheOneBeforeHasNothingMoreToTeach) {
    constexpr auto damage = DragonTalentType::DamageMultiplier;
    inventory->addSpecificDragonSoul(1, 10);
    purse->addMoney(CurrencyType::HardCurrency, 1);
    const auto second = make<DragonTalentUIElement>(gallery->getTalentMap(1)->at({damage, 2, 1}));
    const auto state = [&] { return std::pair(second->interactable(), second->read<bool>("notification.enable")); };
    // The first talent has three levels, and the second stays shut until all are learned. The
    // notification is on before that, so it doesn't depend on the talent being open.
    for (int level = 0; level < 3; ++level) {
        EXPECT_EQ(state(), std::pair(false, true)) << level;
        gallery->levelUpTalent(damage, 1, 1);
    }
    EXPECT_EQ(state(), std::pair(true, true));
    // The three levels took nine of the ten souls. Without the last one the talent stays open, but
    // its notification goes out.
    inventory->consumeSpecificDragonSoul(1, 1);  // the last one
    EXPECT_EQ(state(), std::pair(true, false));
}
