#include "engine/camera.h"
#include "engine/widgets.h"
#include "tests/engine/running_engine.h"

using namespace engine;

namespace {

std::string heard;

struct Touched : Component, HoverHandler, PressHandler, DragHandler, SelectHandler {
    void note(const char* what) { heard += (heard.empty() ? "" : " ") + object().name() + "." + what; }
    void onEnter(PointerEvent&) override { note("enter"); }
    void onExit(PointerEvent&) override { note("exit"); }
    void onDown(PointerEvent&) override { note("down"); }
    void onUp(PointerEvent& event) override {
        note("up");
        if (cancels) event.clickable = false;
    }
    void onClick(PointerEvent& event) override { note(event.clicks > 1 ? "double" : "click"); }
    void onDragPrepare(PointerEvent&) override { note("prepare"); }
    void onDragBegin(PointerEvent&) override { note("begin"); }
    void onDrag(PointerEvent&) override { note("drag"); }
    void onDragEnd(PointerEvent&) override { note("end"); }
    void onSelect() override { note("select"); }
    void onDeselect() override { note("deselect"); }
    void onSubmit() override { note("submit"); }
    bool cancels = false;
};
// A button that cannot be dragged.
struct Pressed : Component, PressHandler {
    void note(const char* what) { heard += (heard.empty() ? "" : " ") + object().name() + "." + what; }
    void onDown(PointerEvent&) override { note("down"); }
    void onUp(PointerEvent&) override { note("up"); }
    void onClick(PointerEvent&) override { note("click"); }
};

class Touches : public RunningEngine {
protected:
    Touches() {
        heard.clear();
        canvas = Scene::create("canvas");
        canvas->add<Canvas>();
        canvas->add<EventSystem>();
        steps(1);
    }
    template <class T>
    Link<SceneObject> widget(const std::string& name, Vector2 at, Vector2 size, const Link<SceneObject>& parent = {}) {
        const auto object = Scene::create(name, parent ? parent : canvas);
        const auto rect = object->getOrAdd<Rect>();
        rect->setSize(size);
        rect->setAt(at);
        object->add<Image>();
        object->add<T>();
        steps(1);
        return object;
    }
    void at(Input::Event::Kind kind, Vector2 place) {
        Input::push({kind, Vector2{270, 480} + place * canvas->get<Canvas>()->factor()});
        steps(1, 0.05f);
    }
    static std::string take() { return std::exchange(heard, {}); }
    using Kind = Input::Event::Kind;
    Link<SceneObject> canvas;
};

}  // namespace

TEST_F(Touches, AClickComesAfterTheReleaseUnlessItWasCancelled) {
    const auto button = widget<Touched>("a", {}, {100, 100});
    at(Kind::Down, {});
    EXPECT_EQ(take(), "a.enter a.down a.prepare");
    at(Kind::Up, {});
    EXPECT_EQ(take(), "a.up a.click");
    at(Kind::Down, {});
    at(Kind::Up, {});
    EXPECT_EQ(take(), "a.down a.prepare a.up a.double");
    steps(10);
    button->get<Touched>()->cancels = true;
    at(Kind::Down, {});
    at(Kind::Up, {});
    EXPECT_EQ(take(), "a.down a.prepare a.up");
    at(Kind::Down, {});
    at(Kind::Move, {0, 300});
    at(Kind::Up, {0, 300});
    EXPECT_EQ(take(), "a.down a.prepare a.exit a.begin a.drag a.up a.end");
}

TEST_F(Touches, TheSecondHalfOfADoubleClickAnswersNoQuestion) {
    widget<Touched>("button", {}, {100, 100});
    at(Kind::Down, {});
    at(Kind::Up, {});
    widget<Touched>("question", {}, {100, 100});
    take();
    at(Kind::Down, {});
    at(Kind::Up, {});
    EXPECT_EQ(take().find("question.click"), std::string::npos);
    steps(10);
    at(Kind::Down, {});
    at(Kind::Up, {});
    EXPECT_NE(take().find("question.click"), std::string::npos);
}

TEST_F(Touches, AListScrollsUnderAFingerThatCameDownOnAButton) {
    const auto list = widget<Touched>("list", {}, {400, 400});
    widget<Pressed>("button", {}, {100, 100}, list);
    at(Kind::Down, {});
    at(Kind::Move, {0, 5});
    EXPECT_EQ(take(), "list.enter button.down list.prepare");
    at(Kind::Move, {0, 40});
    at(Kind::Up, {0, 40});
    EXPECT_EQ(take(), "button.up list.begin list.drag list.end");
}

TEST_F(Touches, TheTopmostWidgetThatWantsToIsHit) {
    const auto below = widget<Pressed>("below", {}, {200, 200}), above = widget<Pressed>("above", {}, {200, 200});
    const auto hit = [&] { return EventSystem::hit({270, 480}); };
    EXPECT_EQ(hit(), above);
    above->get<Image>()->setHit(false);
    EXPECT_EQ(hit(), below);
    above->get<Image>()->setHit(true);
    above->add<CanvasGroup>()->setBlocksHits(false);
    EXPECT_EQ(hit(), below);
    below->setActive(false);
    EXPECT_FALSE(hit());
}

TEST_F(Touches, BelowTheWidgetsTheObjectDrawnOnTopIsHit) {
    Scene::create("camera")->add<Camera>();
    const auto hit = [] { return EventSystem::hit({270, 480}); };
    const auto make = [](const char* name) {
        const auto object = Scene::create(name);
        object->add<BoxCollider>();
        Scene::create("picture", object)->add<SpriteRenderer>();
        return object;
    };
    const auto egg = make("egg"), dragon = make("dragon");
    EXPECT_EQ(hit(), dragon);
    dragon->setChildIndex(0);
    EXPECT_EQ(hit(), egg);
    dragon->getInChildren<SpriteRenderer>()->setSortingOrder(1);
    EXPECT_EQ(hit(), dragon);
    widget<Pressed>("button", {}, {100, 100});
    EXPECT_EQ(hit()->name(), "button");
}

TEST_F(Touches, OneObjectAtMostIsSelectedAndHearsTheKeys) {
    const auto a = widget<Touched>("a", {-200, 0}, {100, 100}), b = widget<Touched>("b", {200, 0}, {100, 100});
    a->add<Selectable>();
    b->add<Selectable>()->setInteractable(false);
    at(Kind::Down, {-200, 0});
    EXPECT_EQ(take(), "a.enter a.select a.down a.prepare");
    at(Kind::Up, {-200, 0});
    take();
    for (int i = 0; i < 3; ++i) {  // held
        Input::push({Kind::KeyDown, {}, 0, Key::Return});
        steps(1);
        EXPECT_EQ(Input::buttonDown("Submit"), i == 0);
    }
    EXPECT_EQ(take(), "a.submit");
    EventSystem::current()->select(a);  // again
    EXPECT_EQ(take(), "");
    at(Kind::Down, {200, 0});
    EXPECT_EQ(take(), "a.exit b.enter a.deselect b.down b.prepare");
    EXPECT_FALSE(EventSystem::current()->selected());
}
