// The popup in which the player chooses dragons for a mission.

#include "game/items/select_dragon_popup_ui_panel.h"

#include "rules/texts/localization.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

class SelectDragonPopupTest : public OwnedThings {
protected:
    SelectDragonPopupTest() {
        load<LocalizationInfoManager>(R"([{"key": "TimerFormat_Ss", "English": "{0} s"},
            {"key": "Name_ember", "English": "Ember"}])");
        // Five dragons of the levels 1 to 5, the first one the weakest.
        for (int level = 1; level <= 5; ++level) {
            const Guid dragon = this->dragon("ember");
            purse->setDragon("1", 1, dragon);
            purse->addMoney(CurrencyType::Soft0, 1000);
            // A dragon starts at level 1, so level 5 takes four upgrades, paid from the money
            // added above.
            if (level > 1) inventory->upgradeDragon(dragon, level - 1);
        }
        call("dragonItemList.scrollGetItemCountCallback", {10});  // what the view tells when it is shown
    }

    // Inputs are found in the panel's property map under their dotted names, so no view is needed.
    void call(const std::string& input, const Arguments& arguments = {}) {
        popup.map()->at(input).get<OnElementCallback>()({}, arguments);
    }
    void tap(const std::string& button) { call(button + ".leftClickCallback"); }
    // Fetched again on every use, because sorting or a new question may replace the list.
    Ref<RowList> rows() const { return popup.map()->at("dragonItemList.list").get<Ref<RowList>>(); }
    void tapRow(int row) { rows()->at(row)->at("leftClickCallback").get<OnElementCallback>()({}, {}); }
    // The levels of the rows, chosen ones negative.
    std::vector<int> shown() const {
        std::vector<int> levels;
        // Levels start at 1, so the sign is free to carry the checkmark: -4 is a chosen dragon of
        // level 4.
        for (const auto& row : *rows())
            levels.push_back(row->at("level").get<int>() * (row->at("checkmark.enable").get<bool>() ? -1 : 1));
        return levels;
    }
    SelectDragonPopupUIPanel::Dragons owned() const {
        const auto all = inventory->dragonMap->values();
        return {all->begin(), all->end()};
    }
    // The dragons on offer are always all those owned; the tests vary the limit, the earlier
    // choice and whether one has to stay.
    auto ask(int maxCount, const SelectDragonPopupUIPanel::Dragons& selected = {}, bool oneStays = false) {
        return popup.inquire(maxCount, selected, owned(), true, oneStays);
    }
    bool canConfirm() const { return popup.map()->at("confirmBtn.interactable").get<bool>(); }

    SelectDragonPopupUIPanel& popup = *SelectDragonPopupUIPanel::instance();
};

}  // namespace

TEST_F(SelectDragonPopupTest, NobodyGoesBeyondTheLimit) {
    const auto chosen = ask(3, {owned()[1]});
    EXPECT_THAT(shown(), ElementsAre(-2, 5, 4, 3, 1));  // whoever is chosen already comes first, then the strongest
    EXPECT_EQ(rows()->at(0)->at("rate").get<std::string>(), "s");
    // Rows 4 and 2 hold levels 1 and 4. With level 2 chosen from the start the limit of three is
    // reached, and the next tap has no effect. Tapping does not reorder the rows.
    tapRow(4);
    tapRow(2);
    tapRow(3);  // a fourth one
    EXPECT_THAT(shown(), ElementsAre(-2, 5, -4, 3, -1));
    tapRow(2);
    // Level 4 has just been released, which frees one place. It goes to the strongest dragon not
    // chosen, level 5, and the choices made by hand are kept.
    tap("autoSelectBtn");
    EXPECT_THAT(shown(), ElementsAre(-2, -5, 4, 3, -1));
    tap("confirmBtn");
    std::vector<int> levels;
    for (const auto& dragon : chosen->value()) levels.push_back(dragon->level);
    // The answer keeps the order of choosing, not that of the rows: 2 was given, 1 was tapped and
    // 5 was filled in.
    EXPECT_THAT(levels, ElementsAre(2, 1, 5));
    EXPECT_TRUE(popup.enabled());  // until whoever asked has the next screen ready
}

TEST_F(SelectDragonPopupTest, OneDragonMayHaveToStay) {
    ask(5, {}, true);
    // The limit would allow all five, but automatic selection leaves the weakest behind.
    tap("autoSelectBtn");
    EXPECT_THAT(shown(), ElementsAre(-5, -4, -3, -2, 1));
    EXPECT_TRUE(canConfirm());
    // The last dragon can still be tapped by hand; it is the confirm button that refuses while
    // nobody stays. Choosing nobody at all is allowed.
    tapRow(4);
    EXPECT_FALSE(canConfirm());
    tap("unselectAllBtn");
    EXPECT_THAT(shown(), ElementsAre(5, 4, 3, 2, 1));
    EXPECT_TRUE(canConfirm());
}

TEST_F(SelectDragonPopupTest, TheOrderStaysFromOneQuestionToTheNext) {
    ask(3);
    tap("dpsSort");  // turns round what is there from the start
    EXPECT_THAT(shown(), ElementsAre(1, 2, 3, 4, 5));
    // A sort that was not active starts with the highest first, and a second tap on it reverses
    // the order. That reversed order is still in force for the next question.
    tap("lvSort");
    EXPECT_THAT(shown(), ElementsAre(5, 4, 3, 2, 1));
    tap("lvSort");
    ask(3);
    EXPECT_THAT(shown(), ElementsAre(1, 2, 3, 4, 5));
}

TEST_F(SelectDragonPopupTest, EveryQuestionEnds) {
    // As only one question can be open, the second makes the first fail.
    const auto first = ask(3), second = ask(3);
    EXPECT_TRUE(first->isFailure());
    tap("cancelBtn");
    EXPECT_TRUE(second->isFailure());
    EXPECT_FALSE(popup.enabled());
    const auto third = ask(3);
    tap("confirmBtn");
    // The popup stays open after confirming, so cancel can still be tapped. It must not turn the
    // answer already given, an empty choice, into a failure.
    tap("cancelBtn");
    EXPECT_TRUE(third->value().empty());
}

TEST_F(SelectDragonPopupTest, AnAnswerMayLeadToTheNextQuestion) {
    Ref<Future<SelectDragonPopupUIPanel::Dragons>> next;
    // The next question is asked while the confirming tap is still being handled. Finishing the
    // old question must not complete or discard the new one, which keeps its own preselected
    // dragon until the second tap.
    ask(3)->onSuccess([&](const auto&) { next = ask(2, {owned()[0]}); });
    tap("confirmBtn");
    EXPECT_FALSE(next->isCompleted());
    tap("confirmBtn");
    EXPECT_EQ(next->value().size(), 1u);
}
