// Characters on screens, and the hint beside a row of shortcuts.

#include "game/shell/model_binders.h"

#include "core/json.h"
#include "engine/template_reader.h"
#include "game/features.h"
#include "game/shop/on_demand_popup_package.h"
#include "host/schedule/scheduler.h"
#include "rules/texts/localization.h"
#include "tests/engine/running_engine.h"
#include "ui/scope.h"

using namespace Kelmar;

namespace {

// Builds the binder objects from JSON under one canvas, so that the tests can drive them through
// elements and scope properties and then look at what hangs below them.
class Models : public RunningEngine {
protected:
    Models() {
        Features::instance();
        SchedulerFactory::setConstructor(&make<TorqStage::Scheduler>);
        canvas = engine::Scene::create("canvas");
        canvas->add<engine::Canvas>();
    }
    // The JSON is first read into a template, and what the tests get is a copy of it instantiated
    // under the canvas, where graphics belong.
    engine::Link<engine::SceneObject> place(const std::string& json) {
        const auto made = engine::TemplateReader("place").read(parseJson(json), "place");
        return engine::Scene::instantiate(engine::Link<engine::SceneObject>(made), canvas);
    }
    // The link is empty when there is no figure below; the tests use that to tell that a model is
    // gone.
    static engine::Link<engine::Figure> figureIn(const engine::Link<engine::SceneObject>& place) {
        return place->getInChildren<engine::Figure>();
    }

    engine::Link<engine::SceneObject> canvas;
};

}  // namespace

TEST_F(Models, DoWhatTheyWereToldWhileTheyWereLoading) {
    UISpineModelElement dragon;
    std::string ended;
    dragon.setAnimationEndCallBack([&](const std::string& name) { ended += name + " "; });
    const auto place = this->place(R"({"rect": {}, "TorqScope": {}, "UISpineModelBinder": {}})");
    place->get<TorqScope>()->setProperty(Ref<PropertySource>(dragon.map()));
    // No frame passes between these three calls, so skin and animation are asked for before the
    // figure is there. They have to be remembered and applied once it has loaded.
    dragon.setModel("dragon");
    dragon.setSkin("2");
    dragon.playAnimation("Attack", false);
    steps(3);
    const auto shown = figureIn(place);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->skin(), "2");
    steps(20);
    // The exact text also shows that the end was reported a single time, since a second report
    // would add another "Attack ".
    EXPECT_EQ(ended, "Attack ");
    dragon.clearModel();
    EXPECT_FALSE(figureIn(place));
    UISpineModelElement other;
    // The scope now listens to another element, which has set neither skin nor animation.
    place->get<TorqScope>()->setProperty(Ref<PropertySource>(other.map()));
    other.setModel("dragon");
    // No frame passes after setModel, so there is no time to load. The very same figure has to
    // come back.
    EXPECT_EQ(figureIn(place), shown);  // from the pool
    EXPECT_NE(shown->skin(), "2");      // which the first one wore
}

TEST_F(Models, StayOverAShortHidingAndGoBackAfterALongOne) {
    const auto place = this->place(R"({"rect": {}, "StaticUISpine": {"spineID": "dragon", "animation": "Idle"}})");
    steps(3);
    const auto shown = figureIn(place);
    ASSERT_TRUE(shown);
    EXPECT_GT(place->getInChildren<CharacterUISpineController>()->object().localScale().x, 0);  // as it was drawn
    // Hidden and shown again within one frame: the figure must not be given back and loaded anew,
    // so the same link is expected afterwards.
    place->setActive(false);
    place->setActive(true);
    steps(3);
    EXPECT_EQ(figureIn(place), shown);
    place->setActive(false);
    steps(3);
    // The argument includes inactive objects in the search. Without it nothing would be found
    // below a hidden parent, whether the figure had been released or not.
    EXPECT_FALSE(place->getInChildren<engine::Figure>(true));
}

TEST_F(Models, ALabelWithTextsPerStateWaitsForItsState) {
    const auto label =
        place(R"({"rect": {}, "TorqScope": {}, "RichText": {"text": "…"}, "WidgetStatefulStaticRichBinder":
        {"isLocalizedText": true, "texts": [{"stateName": "Sold", "textItem": {"text": "Sold out"}}]}})");
    steps(1);
    // Localizing while no state is set must leave the text alone, because the only entry belongs
    // to "Sold". Setting that state then changes the label at once, without a frame in between.
    LocalizationController::instance()->localizeText();
    EXPECT_EQ(label->get<engine::Text>()->text(), "…");
    label->get<TorqScope>()->setProperty("state", "Sold");
    EXPECT_EQ(label->get<engine::Text>()->text(), "Sold out");
}

TEST_F(Models, TheArtOfAnOfferIsLoadedOnceAndOnlyTheWantedOneIsSeen) {
    UIOnDemandPopupPackageElement offer;
    const auto place = this->place(R"({"rect": {}, "TorqScope": {}, "WidgetOnDemandPopupPackageBinder": {}})");
    place->get<TorqScope>()->setProperty(Ref<PropertySource>(offer.map()));
    // Joins the names of the visible children, each followed by a blank, so two pictures shown
    // together would appear as two names.
    const auto seen = [&] {
        std::string names;
        for (const auto& child : place->children())
            if (child->active()) names += child->name() + " ";
        return names;
    };
    steps(1);
    offer.setModel("Common/star");
    offer.setModel("Common/white_label");  // before the first one is there
    EXPECT_FALSE(offer.isPackageLoaded("Common/star"));
    steps(3);
    // Both requests were carried out, but only the later one is visible; the order in which they
    // finish loading must not matter.
    EXPECT_EQ(seen(), "white_label ");
    EXPECT_TRUE(offer.isPackageLoaded("Common/star"));
    offer.setModel("Common/star");
    // This one is loaded already, so the change needs no further frame.
    EXPECT_EQ(seen(), "star ");
    offer.clearModel();
    EXPECT_EQ(seen(), "");
    // Clearing only hides the art. Both objects stay as children, ready to be shown again, and a
    // third child would mean that something was loaded twice.
    EXPECT_EQ(place->children().size(), 2);
    EXPECT_FALSE(offer.isPackageLoaded("Common/card"));
}

TEST_F(Models, AnArrowHintsAtARowUntilItHasBeenDrawnInOnce) {
    const auto bar = place(R"({"rect": {}, "children": [
        {"name": "row", "rect": {"at": [-420, 0]}},
        {"name": "arrow", "rect": {}, "LeftArrowController": {"contentPos": "../row"}}]})");
    // Both rects are taken while the arrow is active, and kept, because it is examined again after
    // it has been hidden.
    const auto row = bar->find("row")->rect(), arrow = bar->find("arrow")->rect();
    steps(2);
    EXPECT_TRUE(arrow->object().active());
    row->setAt({-290, 0});
    steps(2);
    EXPECT_FALSE(arrow->object().active());
    // The row is back at -420, where the arrow was visible at first, yet it stays hidden: having
    // been at -290 once is enough.
    row->setAt({-420, 0});
    steps(2);
    EXPECT_FALSE(arrow->object().active());
}
