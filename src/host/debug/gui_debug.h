#pragma once

#include "engine/components.h"

namespace TorqStage {

using namespace TorqEngine;

// The last lines of what went wrong, on the screen over the game.
class GUIDebug final : public engine::Component {
public:
    static void show();

private:
    void onGui() override;

    BOOST_DESCRIBE_CLASS(GUIDebug, (engine::Component), (), (), ())
};

}  // namespace TorqStage
