#pragma once

#include "core/extensions/string_extension_methods.h"
#include "engine/components.h"

namespace TorqStage {

using namespace TorqEngine;

struct Bounds {
    Vector3 centre, extents;  // from the centre to the sides
};

// Notes for whoever builds the game, on the screen over everything else: the last 21 lines.
class GUIDebug final : public engine::Component {
public:
    // Adds one line with the texts of all these.
    template <class... A>
    static void log(const A&... objs) {
        logString(StringExtensionMethods::join(std::vector<std::string>{toText(objs)...}, ", "));
    }
    static void clear();
    // From now on each error is a line too.
    static void logErrors();
    // Shows the outline of a box in the scene for one frame, in red, at the depth of its centre.
    static void drawBounds(const Bounds& b);

private:
    static void logString(std::string text);
    static void createInstance();
    void onGui() override;

    BOOST_DESCRIBE_CLASS(GUIDebug, (engine::Component), (), (), ())
};

}  // namespace TorqStage
