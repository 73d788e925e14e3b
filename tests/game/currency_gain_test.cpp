// Gems and tokens that fly to their place on the screen.

#include "game/shell/currency_gain.h"

#include "core/json.h"
#include "engine/template_reader.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/currency_gain_animation_panel.h"
#include "tests/game/tower_fixture.h"
#include "ui/ui_controller.h"

using namespace Kelmar;

namespace {

// Provides a canvas on which tests place pieces of a screen, each bound to a model. What flies is
// looked for below the root of the UI, not on this canvas.
class Gains : public Tower {
protected:
    Gains() {
        screen = engine::Scene::create("screen");
        screen->add<engine::Canvas>();
    }
    // A piece of a screen that shows what this model says.
    engine::Link<engine::SceneObject> place(const std::string& json, UIElement& model) {
        // Reads the piece, puts a copy on the canvas and binds it to the model. The short play at
        // the end lets the binders take over the model's values before the caller goes on.
        const auto made = engine::TemplateReader("piece").read(parseJson(json), "piece");
        const auto placed = engine::Scene::instantiate(engine::Link<engine::SceneObject>(made), screen);
        placed->get<TorqScope>()->setProperty(Ref<PropertySource>(model.map()));
        play(0.1f);
        return placed;
    }
    static BigInt gems() { return profile().currencyMap->at(CurrencyType::HardCurrency); }
    static const engine::SceneObject& uiRoot() { return *UIController::instance()->uiRoot(); }
    static int flying() {
        return static_cast<int>(uiRoot().getAllInChildren<InvasionTokenGainController>().size());
    }

    engine::Link<engine::SceneObject> screen;
};

}  // namespace

TEST_F(Gains, GemsAreThePlayersWhenTheyHaveArrivedAndNoneIsLost) {
    auto& panel = *CurrencyGainAnimationPanel::instance();
    const auto piece = engine::Resources::load<engine::SceneObject>("UI/CurrencyGainAnimation/gain_reward");
    const auto look = engine::Scene::instantiate(engine::Link<engine::SceneObject>(piece),
                                                 place(R"({"rect": {"anchor": "fill"}, "TorqScope": {}})", panel));
    play(0.1f);
    const BigInt before = gems();
    // Two rounds, since the second must work with a look that has been hidden in between.
    for (int round = 1; round <= 2; ++round) {
        panel.playGainRewardAnim(10);
        play(0.5f);
        // Half a second after the start the 10 gems are still flying, so just the 15 of each
        // finished round are there.
        EXPECT_EQ(gems(), before + (round - 1) * 15);
        // The second gain starts while the first is in the air and must not swallow it: 10 + 5
        // arrive together as 15.
        panel.playGainRewardAnim(5);
        EXPECT_TRUE(look->active());
        play(1.5f);
        EXPECT_EQ(gems(), before + round * 15);
        EXPECT_FALSE(look->active());
    }
}

TEST_F(Gains, FlyBelowThePopupThatIsOpen) {
    ConfirmationPopupUIPanel::instance()->inquireCustomMessage("Really?", "Yes", ConfirmationType::Warning);
    for (int round = 0; round < 3; ++round) {  // the pool has two
        CurrencyGainPool::play(CurrencyType::HardCurrency);
        const auto& layers = uiRoot().children();
        EXPECT_EQ(layers.back()->name(), "confirmation_popup_panel");
        // The last child is drawn on top, so the one before it lies directly below the popup.
        const auto& gems = *layers[layers.size() - 2];
        EXPECT_TRUE(gems.get<CurrencyGainController>());
        // A piece that comes back from the pool has to fill the screen again, not keep a size from
        // its last use.
        EXPECT_EQ(gems.rect()->corners(), uiRoot().rect()->corners()) << round;
        play(3);
    }
}

TEST_F(Gains, EachTokenFliesFromTheLineThatBroughtIt) {
    UIElement line;
    const auto region =
        place(R"({"rect": {"at": [-200, -300]}, "TorqScope": {}, "InvasionTokenGainBinder": {}})", line);
    EXPECT_EQ(flying(), 0);
    // Writing the same value twice still has to send two tokens: each write is an event, not a
    // change of state.
    line.write(BinderProperty::animatorPlayProperty, true);
    line.write(BinderProperty::animatorPlayProperty, true);
    EXPECT_EQ(flying(), 2);
    play(3);
    EXPECT_EQ(flying(), 0);
}
