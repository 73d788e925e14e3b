/*
 * Drives a scrollable, zoomable picture with simulated fingers and checks where it ends up. The
 * fixture builds a view with a picture of 2000 by 2000 inside it, and each finger event is pushed
 * into the input queue and followed by one frame, so gestures unfold step by step as on a real
 * screen.
 */
#include "game/shell/pinchable_scroll_rect.h"

#include "core/json.h"
#include "engine/graphic.h"
#include "engine/input.h"
#include "engine/template_reader.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;
using engine::Link;
using Kind = engine::Input::Event::Kind;

namespace {

class PinchView : public RunningEngine {
protected:
    PinchView() {
        // The component has to be registered before the template is read, because the JSON refers
        // to it by name.
        engine::Components::add<PinchableScrollRect>();
        const auto canvas = engine::Scene::create("canvas");
        canvas->add<engine::Canvas>();
        const auto read = engine::TemplateReader("view").read(parseJson(R"({"rect": {"anchor": "fill"},
            "PinchableScrollRect": {"content": "picture"}, "children": [{"name": "picture", "rect": {"size": [2000, 2000]}}]})"),
                                                              "view");
        picture = engine::Scene::instantiate(Link<engine::SceneObject>(read), canvas)->find("picture");
        steps(2);
    }
    // The id tells the fingers apart; an event without its own frame would be handled together
    // with the next one.
    void finger(int id, Kind kind, Vector2 place) {
        engine::Input::push({kind, place, id});
        steps(1, 0.02f);
    }
    float scale() const { return picture->localScale().x; }

    Link<engine::SceneObject> picture;
};

}  // namespace

TEST_F(PinchView, OneFingerMovesThePicture) {
    const Vector3 before = picture->position();
    finger(0, Kind::Down, {200, 400});
    finger(0, Kind::Move, {230, 360});
    EXPECT_NEAR(picture->position().x - before.x, 30, 0.1f);
    EXPECT_NEAR(picture->position().y - before.y, -40, 0.1f);
}

TEST_F(PinchView, TwoFingersZoomAboutThePointBetweenThem) {
    // Halfway between the fingers as they land: (250 + 350) / 2 = 300.
    const Vector2 middle{300, 400};
    // Local coordinates count from the pivot. Adding the pivot's share of the 2000 units gives the
    // distance from the picture's corner, which stays comparable even if zooming moves the pivot.
    const Vector2 seen = picture->rect()->toLocal(middle) + picture->rect()->pivot() * 2000;
    finger(0, Kind::Down, {250, 400});
    finger(1, Kind::Down, {350, 400});
    finger(1, Kind::Move, {400, 400});
    EXPECT_NEAR(scale(), 2, 0.01f);
    const Vector2 now = picture->rect()->toLocal(middle) + picture->rect()->pivot() * 2000;
    EXPECT_NEAR((now - seen).length(), 0, 1);
    // The gap shrinks from 100 to 5. The scale may sink below its resting minimum during the
    // pinch, but not under 0.6, and settles at about 0.8 or more after both fingers are lifted.
    finger(1, Kind::Move, {255, 400});  // much too small
    EXPECT_GE(scale(), 0.6f);
    finger(0, Kind::Up, {250, 400});
    finger(1, Kind::Up, {255, 400});
    steps(100);
    EXPECT_GE(scale(), 0.79f);
}
