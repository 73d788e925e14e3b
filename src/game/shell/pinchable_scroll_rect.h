#pragma once

#include <map>

#include "engine/rect.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A picture larger than its view: one finger moves it, two or more zoom and move it about the point between them. It is
// whole again whenever it is shown.
class PinchableScrollRect final : public engine::Component {
    void onEnabled() override;
    void onFrame(float delta) override;

    void fingerUpdate(int finger, Vector2 place);
    void drag(Vector2 way);
    void pinch(int finger, Vector2 place);
    float spread(Vector2 middle) const;
    void settle(float delta);

    engine::Link<engine::Rect> content_;
    std::map<int, Vector2> prev_, now_;  // where the fingers were and are, in pixels

    BOOST_DESCRIBE_CLASS(PinchableScrollRect, (engine::Component), (), (), (content_))
};

}  // namespace Kelmar::inline Hoardkeep
