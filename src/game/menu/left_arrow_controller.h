#pragma once

#include "engine/rect.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// An arrow beside a row of shortcuts that begins outside the screen. It is gone for good once the player has drawn the
// row in.
class LeftArrowController final : public engine::Component {
    void onFrame(float) override {
        constexpr float drawnIn = -300;
        if (contentPos_->at().x > drawnIn) object().setActive(false);
    }

    engine::Link<engine::Rect> contentPos_;
    BOOST_DESCRIBE_CLASS(LeftArrowController, (engine::Component), (), (), (contentPos_))
};

}  // namespace Kelmar::inline Hoardkeep
