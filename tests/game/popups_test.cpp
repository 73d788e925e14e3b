// The general popups, as a player meets them.

#include "game/shell/popups.h"
#include "core/localized_exception.h"
#include "game/shell/confirm_spending_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/input_text_popup_ui_panel.h"
#include "online/ad_service.h"
#include "tests/engine/running_engine.h"
#include "ui/ui_controller.h"

using namespace Kelmar;

namespace {

// Leaves the film running until the test resolves the promise, and counts how often one was
// requested.
struct Advertising : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string&) override {
        ++asked;
        return promise.future();
    }
    Promise<bool> promise;
    int asked = 0;
};

class PopupsTest : public RunningEngine {
protected:
    // What a tap on a button does.
    static void tap(const ButtonElement& button) {
        // Calls the stored callback directly, whether or not the button is enabled or its popup
        // still open. That is how the tests deliver a tap that arrives too late.
        button.map()->at(BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    // Tells whether anything took the back key; with no popup open the answer is false.
    static bool back() { return UIController::instance()->back(); }

    ConfirmationPopupUIPanel& popup = *ConfirmationPopupUIPanel::instance();
    ConfirmSpendingPopupUIPanel& spending = *ConfirmSpendingPopupUIPanel::instance();
    InputTextPopupUIPanel& input = *InputTextPopupUIPanel::instance();
};

}  // namespace

TEST_F(PopupsTest, EveryQuestionIsAnsweredOnce) {
    // The last parameter is left out here, and then no film is offered, so the watch button is
    // off.
    const auto ask = [&] { return popup.inquireCustomMessage("Really?", "Yes", ConfirmationType::Warning); };
    auto asked = ask();
    EXPECT_EQ(popup.read<std::string>("title"), "Warning");
    EXPECT_FALSE(popup.watchButton.enabled());
    tap(popup.confirmButton);
    // The popup has closed by now. The second tap must neither complete the future again nor fail.
    tap(popup.confirmButton);
    EXPECT_EQ(asked->value(), ConfirmationResponse::Confirm);
    EXPECT_FALSE(popup.enabled());

    asked = ask();
    EXPECT_TRUE(back());
    EXPECT_EQ(asked->value(), ConfirmationResponse::Cancel);
    EXPECT_FALSE(back());

    asked = ask();
    // Only one question can be open, so a new one answers the old one with Cancel instead of
    // leaving its asker waiting forever.
    const auto next = ask();
    EXPECT_EQ(asked->value(), ConfirmationResponse::Cancel);
    EXPECT_FALSE(next->isCompleted());
}

TEST_F(PopupsTest, AnAnswerMayOpenThePopupAgain) {
    std::vector<Ref<Future<ConfirmationResponse>>> asked;
    // Each answer to the first two questions asks the next one from inside the callback. The size
    // is checked after the push, so the third question gets no such callback and the chain ends.
    const Procedure<> ask = [&] {
        asked.push_back(popup.inquireCustomMessage("Again?", "Yes", ConfirmationType::Error));
        if (asked.size() < 3) asked.back()->onSuccess([&](ConfirmationResponse) { ask(); });
    };
    ask();
    // The callback runs during this tap and reopens the popup; closing it after the callback would
    // wipe out the new question.
    tap(popup.confirmButton);
    EXPECT_TRUE(popup.enabled());
    // Cancel is a successful value too, so the back key also sets off the callback and brings up
    // the third question.
    back();
    EXPECT_TRUE(popup.enabled());
    ASSERT_EQ(asked.size(), 3u);
    EXPECT_FALSE(asked.back()->isCompleted());
    // The refusal asks for something itself: that comes later and stays.
    asked.back()->onSuccess([&](ConfirmationResponse) {
        asked.push_back(popup.inquireCustomMessage("Last", "Yes", ConfirmationType::Error));
    });
    // This cancels the third question, whose callback then asks "Last". The later request wins:
    // "Between" is cancelled in its turn and "Last" is what the popup shows.
    const auto between = popup.inquireCustomMessage("Between", "Yes", ConfirmationType::Error);
    EXPECT_EQ(between->value(), ConfirmationResponse::Cancel);
    EXPECT_EQ(popup.read<std::string>("message"), "Last");
}

TEST_F(PopupsTest, AnAdvertisementAnswersOnlyItsOwnQuestion) {
    const auto ask = [&] { return popup.inquireCustomMessage("More?", "OK", ConfirmationType::Notification, true); };
    // Starts a film on a fresh service and returns a function that ends it. That function shares
    // ownership of the service, so an earlier film can still end after another service has been
    // installed.
    const auto watchTo = [&](bool end) {
        const auto ads = std::make_shared<Advertising>();
        Service<IAdService>::install(ads);
        tap(popup.watchButton);
        return [ads, end] { ads->promise.resolve(end); };
    };
    const auto first = ask();
    // Breaking off the film is no answer: the question stays open and can still be confirmed,
    // refused or watched for.
    watchTo(false)();
    EXPECT_TRUE(popup.enabled() && !first->isCompleted());
    const auto late = watchTo(true);
    const auto second = ask();
    // This film was started for the first question, which the second has replaced since. Its end
    // must not pay out for the second.
    late();
    EXPECT_FALSE(second->isCompleted());
    watchTo(true)();
    EXPECT_EQ(second->value(), ConfirmationResponse::Watch);
}

TEST_F(PopupsTest, WhileAFilmIsSlowToBeginItsButtonWaits) {
    const auto ads = std::make_shared<Advertising>();
    Service<IAdService>::install(ads);
    const auto asked = popup.inquireCustomMessage("More?", "OK", ConfirmationType::Notification, true);
    // The film has not ended yet, so the second and third tap are swallowed and only one is
    // requested.
    for (int i = 0; i < 3; ++i) tap(popup.watchButton);
    EXPECT_EQ(ads->asked, 1);
    // A fresh promise is put in place before the old one is resolved. Otherwise the next request
    // would receive a future that is already complete.
    std::exchange(ads->promise, {}).resolve(false);
    tap(popup.watchButton);
    EXPECT_EQ(ads->asked, 2);
    ads->promise.resolve(true);
    EXPECT_EQ(asked->value(), ConfirmationResponse::Watch);
}

TEST_F(PopupsTest, OnlyWhatIsMeantForThePlayerIsShownOfAnError) {
    popup.inquireException(BypassLocalizedException("The dragon sleeps."));
    EXPECT_EQ(popup.read<std::string>("message"), "The dragon sleeps.");
    // The text of an internal error goes to the log, while the player reads the generic message.
    popup.inquireException(ArgumentError("row 7 is odd"));
    EXPECT_EQ(popup.read<std::string>("message"), LocalizationKey("Exception_Generic").localized());
    EXPECT_TRUE(engine::Log::contains("row 7 is odd"));
    // An empty exception has nothing to show and gets the generic message as well.
    popup.inquireException({});
    EXPECT_EQ(popup.read<std::string>("message"), LocalizationKey("Exception_Generic").localized());
}

TEST_F(PopupsTest, NobodyIsAskedAboutSpendingNothing) {
    // Zero and negative amounts count as agreed at once, and the popup stays closed.
    for (const int amount : {0, -5}) EXPECT_TRUE(spending.inquire(CurrencyType::HardCurrency, amount)->value());
    EXPECT_FALSE(spending.enabled());
    // Asking a second time refuses the first question, here with false. The cost shown is the
    // second one: 12345 shortened to 12.3k, followed by the sprite of its currency.
    const auto first = spending.inquire(CurrencyType::HardCurrency, 250),
               second = spending.inquire(CurrencyType::Soft0, 12345);
    EXPECT_FALSE(first->value());
    EXPECT_EQ(spending.read<std::string>("cost"), "12.3k<sprite name=currency_Soft0>");
    tap(spending.confirmButton);
    EXPECT_TRUE(second->value());
}

TEST_F(PopupsTest, NamesAreMeasuredWithoutTheBlanksAroundThem) {
    // Five to 25 units are accepted once the blanks are off, including wide and non-breaking ones.
    // "Embe" has only four, though six characters were typed, and the Japanese name has exactly
    // five despite its 15 bytes.
    const std::tuple<std::string, std::string> cases[] = {
        {"  Embe ", ""},
        {"  Ember ", "Ember"},
        {"\u3000\u00A0Ember\u2003\t", "Ember"},
        {"竜のたまご", "竜のたまご"},
        {"🐉🐉🐉", "🐉🐉🐉"},  // six units
        {std::string(26, 'x'), ""},
        {std::string(25, 'x'), std::string(25, 'x')},
    };
    for (const auto& [typed, name] : cases) {
        const auto asked = input.inquire(25, "Your name", "", false);
        input.nameInputField.setValue(typed);
        tap(input.confirmButton);
        // A refused name leaves the question open, which is treated as an empty answer here.
        EXPECT_EQ(asked->isCompleted() ? asked->value() : "", name) << typed;
        EXPECT_EQ(input.enabled(), name.empty());
        EXPECT_EQ(popup.enabled(), name.empty());  // says what is wrong
        if (name.empty()) {
            // One step back for the message and one for the name popup; the second makes the
            // waiting future fail.
            back();
            back();
            EXPECT_EQ(asked->exception().message(), "Force Clean Up");
        }
        EXPECT_EQ(input.nameInputField.currentValue(), "");
    }
}
