#pragma once

#include "engine/camera.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The camera of the bounty fights. It stands still, unless it is given control: then the player can drag it up and
// down.
class BountyCameraController final : public engine::Component {
public:
    static const engine::Link<BountyCameraController>& instance();

    void setCameraControl(bool enabled) { setEnabled(enabled); }
    void resetCameraPosition();  // and takes the control away

private:
    void onCreated() override;
    void onFrame(float delta) override;

    float topOffsetY_ = 515.2f, bottomOffsetY_ = 495.2f;  // the edges of what can be seen
    engine::Link<engine::Camera> cam_;
    Vector2 dragOrigin_;
    Vector3 startingPos_;

    BOOST_DESCRIBE_CLASS(BountyCameraController, (engine::Component), (), (), (topOffsetY_, bottomOffsetY_))
};

}  // namespace Kelmar::inline Hoardkeep
