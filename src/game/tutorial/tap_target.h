#pragma once

#include "engine/components.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Lies around what the player is to tap, a button of a screen or a thing of the tower, wherever the window shows it and
// however it moves. Until that can be seen, it stays where its template has it.
class TapTarget final : public engine::Component {
    void onEnabled() override { follow(); }
    void onFrame(float) override { follow(); }
    void follow();

    std::string of_;          // the name by which a script would find it
    Vector2 centre_, extra_;  // how far its middle lies beside, and how much larger it is, in units of the other one
    engine::Link<engine::SceneObject> other_;

    BOOST_DESCRIBE_CLASS(TapTarget, (engine::Component), (), (), (of_, centre_, extra_))
};

}  // namespace Kelmar::inline Hoardkeep
