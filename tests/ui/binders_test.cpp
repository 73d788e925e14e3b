/*
 * Joins JSON descriptions of scene objects to models and checks that values pass between them. A
 * test fills a model, hands it to show() with the description, changes it by key or setter, and
 * reads the outcome from a component: text, fill, colour, size, scale or active flag. What takes
 * time needs steps() in between, which runs frames of a tenth of a second unless a second argument
 * gives their length. The way back, from a click, a slider or a toggle, runs through callbacks
 * that the model stores under a key.
 */
#include "engine/animator.h"
#include "tests/ui/screen.h"
#include "ui/bars.h"
#include "ui/display_elements.h"
#include "ui/state_control.h"
#include "ui/timer.h"

TEST_F(Screen, TextsFollowTheirPlaceholders) {
    UIElement model;
    model.write("name", "Ada");
    const auto label = show(
        model,
        R"({"rect": {}, "Text": {"text": "{name} has {eggs} {}eggs"}, "WidgetTextBinder": {"canChangeText": true}})");
    // A key without a value gives an empty string, hence the two blanks, while braces without a
    // key stay as they are.
    EXPECT_EQ(textOf(label), "Ada has  {}eggs");
    model.write("eggs", 5);
    EXPECT_EQ(textOf(label), "Ada has 5 {}eggs");
    // With canChangeText this replaces the whole label, but not its template: the next change of a
    // placeholder's key formats the template anew and "Hi" is gone.
    model.write("text", "Hi");
    EXPECT_EQ(textOf(label), "Hi");
    model.write("eggs", 6);
    EXPECT_EQ(textOf(label), "Ada has 6 {}eggs");
    model.write("enable", false);
    EXPECT_FALSE(label->activeSelf());
}

TEST_F(Screen, APartMayLookPastTheScopeAboveIt) {
    UIElement model;
    model.write("egg.name", "Ada");
    const auto root = show(model, R"({"TorqScope": {}, "children": [{"name": "nest", "TorqScope": {}, "children": [
        {"name": "egg", "TorqNamespaceScope": {"upstreamScope": "../.."}}]}]})");
    // The path leads two levels up, past the scope of nest, to the root. There egg.name carries
    // the part's own name as prefix, so the part finds it as plain name.
    EXPECT_TRUE(root->find("nest/egg")->get<TorqNamespaceScope>()->contains("name"));
}

TEST_F(Screen, ANamedPartSeesOnlyItsOwnKeys) {
    UIElement model;
    // Only the first key belongs to the part: eggs.y begins with the same letters but lacks the
    // dot after egg, and b.egg.z has the name in the middle.
    for (const char* key : {"egg.x", "eggs.y", "b.egg.z"}) model.write(key, "there");
    const auto root = show(model, R"({"children": [{"name": "egg", "TorqNamespaceScope": {}}]})");
    const auto part = root->find("egg")->get<TorqNamespaceScope>();
    EXPECT_EQ(part->getKeys(), std::vector<std::string>{"x"});
    // Writing goes the other way: the prefix is put back, and the value lands in the scope above
    // as egg.w.
    part->setProperty("w", 1);
    EXPECT_TRUE(root->get<TorqScope>()->contains("egg.w"));
}

TEST_F(Screen, AModelMayAnswerWhileItIsBeingBound) {
    UIElement first, second;
    for (UIElement* model : {&first, &second}) {
        model->write("max", model == &first ? 10.0f : 5.0f);
        // Would stay on the label if the answer that the callback writes during binding were lost.
        model->write("level", "?");
        model->setCallback("sliderCallback", [model](const Ref<Object>&, const Arguments& arguments) {
            model->write("level", arguments.at(0).get<float>());
        });
    }
    first.write("value", 8.0f);
    const auto root = show(first, R"({"rect": {}, "Slider": {}, "Text": {"text": "{level}"}, "WidgetTextBinder": {},
        "WidgetSliderBinder": {"canChangeMinMax": true, "canChangeCurrent": true}})");
    EXPECT_EQ(textOf(root), "8");
    root->get<TorqScope>()->setProperty(Ref<PropertySource>(second.map()));  // its limit moves the slider
    // The second model has no value of its own. The slider still holds 8 from the first one until
    // the new limit cuts it to 5, and the callback then writes 5 into the model that is just being
    // bound.
    EXPECT_EQ(textOf(root), "5");
}

TEST_F(Screen, AModelMayGoOnAfterItsScreenHasGone) {
    UIElement model;
    const auto egg = show(model, R"({"children": [{"name": "shell", "SpriteRenderer": {}, "SpriteBinder": {}}]})");
    // No frame runs between this and the next write, so the model speaks while the object has only
    // just been destroyed.
    engine::Scene::destroy(egg);
    EXPECT_NO_THROW(model.write("color", Colour{1, 0, 0, 1}));  // in the same frame
}

TEST_F(Screen, AWrongKindOfValueIsReportedAndTheScreenGoesOn) {
    UIElement model;
    const auto label = show(
        model,
        R"({"rect": {}, "Text": {"text": "{level}"}, "WidgetTextBinder": {}, "Image": {}, "WidgetImageFillBinder": {}})");
    EXPECT_THROW(model.write("fillPercent", 1), std::exception);  // an int
    // The exception went to whoever wrote the value; notifying must still work afterwards, for
    // other keys and for the same one.
    model.write("level", 3);
    EXPECT_EQ(textOf(label), "3");
    // Binding meets the int that is still stored and must not throw. The float written next then
    // has to reach this object too.
    const auto late = show(model, R"({"rect": {}, "Image": {}, "WidgetImageFillBinder": {}})");  // while it is wrong
    model.write("fillPercent", 0.25f);
    EXPECT_EQ(late->get<engine::Image>()->fill(), 0.25f);
}

TEST_F(Screen, AnAnimationThatIsStartedAgainEndsOnce) {
    AnimatorElement model;
    int ends = 0;
    model.setFinishCallback([&] { ++ends; });
    const auto root = show(model, R"({"Animator": {}, "WidgetAnimatorBinder": {"callbackOnFinish": true}})");
    model.setAnimatorState("wave");  // a third of a second
    steps(2);
    // Setting the state that already plays starts its time again. Two frames later, at 0.2 s, it
    // is still running; after five it is over, and the run that was cut short reports no end of
    // its own.
    model.setAnimatorState("wave");
    steps(2);
    EXPECT_EQ(ends, 0);
    steps(3);
    EXPECT_EQ(ends, 1);
}

TEST_F(Screen, ASelectedButtonThatMovesIsHeardOnce) {
    // Counts the sounds instead of playing them.
    struct Audio : IAudioManager {
        void playOneShot(const std::string&) override { ++played; }
        int played = 0;
    };
    const auto audio = std::make_shared<Audio>();
    WidgetAudioManager::setAudioManager(audio);
    const auto button = place(R"({"rect": {"size": [100, 100]}, "Image": {}, "Selectable": {}, "Animator": {},
        "SelectedGraphic": {"onSelectSoundEvent": "event:/UI/Click"}})");
    // Keeps the button moving along x, from 0 to 50 and over again, while it stays selected. The
    // sound belongs to the selection, so the frames of movement that follow must not repeat it.
    button->get<engine::Animator>()->setController(engine::AnimatorFile::parse(
        R"({"start": "move", "states": {"move": {"loop": true, "tracks": {".x": [[0, 0], [1, 50]]}}}})"));
    steps(1);
    engine::EventSystem::current()->select(button);
    steps(5);
    EXPECT_EQ(audio->played, 1);
}

TEST_F(Screen, ControlsTellTheirValueAtTheStartAndAtEachChange) {
    std::string told;
    UIElement model;
    const auto tell = [&](const Ref<Object>&, const Arguments& arguments) { told += arguments.at(0).toString() + " "; };
    model.setCallback("toggle", tell);
    const auto toggle = show(
        model, R"({"rect": {}, "Image": {}, "Toggle": {"on": true}, "WidgetToggleBinder": {"canChangeValue": true}})");
    // Binding alone reports the starting value, here the "on" of the description, since the model
    // has no value yet.
    EXPECT_EQ(told, "True ");
    model.write("value", false);
    // Writing the same value again is no change and is not told.
    model.write("value", false);
    EXPECT_EQ(told, "True False ");
    click(*toggle);
    EXPECT_EQ(told, "True False True ");

    told.clear();
    UIElement list;
    list.setCallback("popupListIndexCallback", tell);
    const auto options = show(
        list,
        R"({"rect": {}, "Dropdown": {}, "WidgetDropdownBinder": {"canChangeOptions": true, "canSelectOption": true}})");
    // A second write adds to the options instead of replacing them: 2 + 2 = 4, which is what makes
    // index 3 a possible choice below.
    for (int i = 0; i < 2; ++i) list.write("popupListOptions", std::vector<std::string>{"a", "b"});
    EXPECT_EQ(options->get<engine::Dropdown>()->options().size(), 4u);
    list.write("popupListIndex", 3);
    EXPECT_EQ(told, "0 3 ");
}

TEST_F(Screen, StatesChooseChildrenColoursAndPictures) {
    StateControl<ActiveInactiveState> model(ActiveInactiveState::active);
    const auto root =
        show(model, R"({"rect": {}, "WidgetStatefulBinder": {}, "Image": {}, "WidgetStatefulColorBinder": {"colors": [
        {"stateName": "active", "color": "#FF0000"}, {"stateName": "gone, inactive", "color": "#00FF00"}]},
        "children": [{"name": "active"}, {"name": "inactive, lost"}]})");
    // A child's name may list several states separated by commas, just like stateName: "inactive,
    // lost" is shown for inactive and hidden for active. Names that match no state, such as lost,
    // do no harm.
    const auto seen = [&] {
        return std::pair(root->find("active")->activeSelf(), root->find("inactive, lost")->activeSelf());
    };
    EXPECT_EQ(seen(), std::pair(true, false));
    EXPECT_EQ(root->get<engine::Image>()->colour(), (Colour{1, 0, 0, 1}));
    model.setCurrentState(ActiveInactiveState::inactive);
    EXPECT_EQ(seen(), std::pair(false, true));
    EXPECT_EQ(root->get<engine::Image>()->colour(), (Colour{0, 1, 0, 1}));
}

TEST_F(Screen, TweensPlayByNameAndTellTheirEnd) {
    std::string ended;
    TweenElement model;
    model.setTweenFinishCallback([&](const std::string& id) { ended += id + " "; });
    const auto root = show(
        model,
        R"({"rect": {}, "UniformScaleTweenBinder": [{"tweenId": "grow", "scaleCurve": {"keys": [[0, 1], [0.5, 2]], "linear": true}},
                                                                               {"tweenId": "shrink", "scaleCurve": [[0, 1], [9, 0]]}]})");
    // Both tweens scale the same object, so only the one that is named may run; shrink would pull
    // the scale towards 0.
    model.startTween("grow");
    steps(3);  // 0, 0.1, 0.2
    // Linear from 1 at 0 s to 2 at 0.5 s, so 0.2 s gives 1 + 0.2 / 0.5 = 1.4.
    EXPECT_NEAR(root->localScale().x, 1.4f, 1e-4);
    EXPECT_EQ(ended, "");
    steps(4);
    EXPECT_EQ(root->localScale().x, 2);
    EXPECT_EQ(ended, "grow ");
    model.startTween("grow");
    steps(2);
    // Ends the tween without reporting it and brings the scale back to 1, where the curve begins.
    // The ten frames after it would otherwise be enough to finish and to add a second "grow ".
    model.resetTween("grow");
    steps(10);
    EXPECT_EQ(root->localScale().x, 1);
    EXPECT_EQ(ended, "grow ");
}

TEST_F(Screen, FillsGrowAtTheirRate) {
    int ends = 0;
    TweenedBar bar(0, 100);
    bar.setFillRate(1);
    bar.setFillFinishCallback([&] { ++ends; });
    // From 20 towards 50. Rate 1 fills the whole bar in one second, so a frame adds a tenth of
    // 100: 30, 40, 50, and there it rests.
    bar.setCurrent(20, 50);
    const auto image = place(R"({"rect": {}, "TorqScope": {}, "Image": {}, "WidgetImageFillTweenedBinder": {}})");
    image->get<TorqScope>()->setProperty(Ref<PropertySource>(bar.map()));
    std::vector<int> fills;
    for (int i = 0; i < 6; ++i) {
        steps(1);
        // Adding a half rounds to the nearest; cutting off alone could turn a float just below 0.3
        // into 29.
        fills.push_back(static_cast<int>(image->get<engine::Image>()->fill() * 100 + 0.5f));
        // The end is told in the very frame that reaches 50, not one later, and not again while
        // the bar rests.
        EXPECT_EQ(ends, fills.back() == 50 ? 1 : 0);
    }
    EXPECT_THAT(fills, testing::ElementsAre(30, 40, 50, 50, 50, 50));
    EXPECT_EQ(ends, 1);
}

TEST_F(Screen, ATypeWriterRestsAfterASentence) {
    TypeWriterElement model;
    const auto label = show(
        model,
        R"({"rect": {}, "Text": {}, "WidgetTypeWriterBinder": {"canChangeSpeed": true, "canChangeDuration": true}})");
    model.setText("ab. cd");
    std::vector<std::string> shown;
    for (int i = 0; i < 12; ++i) {
        steps(1, 0.0251f);
        // Notes a text only when it differs from the last one, so frames in which the writer waits
        // leave no entry.
        if (shown.empty() || shown.back() != textOf(label)) shown.push_back(textOf(label));
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"ab", "ab.", "ab. ", "ab. c", "ab. cd"}));
    // Zero means no typing: a frame of one millisecond is enough for the whole text.
    for (const bool speed : {false, true}) {
        speed ? model.setSpeed(0) : model.setDuration(0);
        model.setText("all at once");
        steps(1, 0.001f);
        EXPECT_EQ(textOf(label), "all at once");
    }
}

TEST_F(Screen, AHiddenCountdownGoesOn) {
    int ups = 0;
    CountdownTimer timer;
    timer.setTimeUpCallback([&] { ++ups; });
    const auto label =
        show(timer, R"({"rect": {}, "Text": {"text": "M:SS"}, "WidgetTimerBinder": {"timerFormat": "Custom"}})");
    timer.start(65);
    // Eleven frames take 1.1 s and leave 63.9, which is rounded down to 1:03.
    steps(11);
    EXPECT_EQ(textOf(label), "1:03");
    label->setActive(false);
    steps(100);
    label->setActive(true);
    // The first frame after the label is back must show the time that passed while it was hidden:
    // 65 - 11.2 = 53.8, so 0:53.
    steps(1);
    EXPECT_EQ(textOf(label), "0:53");
    // Sixty seconds are more than what is left; time is up once, however long the frames go on.
    steps(600);
    EXPECT_EQ(ups, 1);
}

TEST_F(Screen, SpritesOfTheSceneFillFlipAndTakeClicks) {
    UIElement model;
    int clicks = 0;
    model.setCallback("leftClickCallback", [&](const Ref<Object>&, const Arguments&) { ++clicks; });
    const auto bar = show(
        model,
        R"({"SpriteRenderer": {"size": [2, 0.5]}, "FillableSpriteBinder": {"canChangeFillHorizontal": true, "canChangeFillVertical": true},
        "BoxCollider": {}, "WorldSpaceButtonBinder": {"canChangeInteractable": true}})");
    const auto sprite = bar->get<engine::SpriteRenderer>();
    model.write("fillHorizontal", 0.25f);
    EXPECT_EQ(sprite->size(), (Vector2{0.5f, 0.5f}));
    // Both directions start from the full size of 2 by 0.5, not from what the other fill left: the
    // width returns to 2 and only the height is halved.
    model.write("fillVertical", 0.5f);
    EXPECT_EQ(sprite->size(), (Vector2{2, 0.25f}));
    engine::PointerEvent event;
    const auto button = bar->get<engine::PressHandler>();
    // Calls the handler directly, with no pointer or collider involved, so what is tested is
    // whether the press is passed on. It is for the first call and not for the second, when
    // interactable is false.
    button->onClick(event);
    model.write("interactable", false);
    button->onClick(event);
    EXPECT_EQ(clicks, 1);
}
