#pragma once

#include <string>

#include "core/vectors.h"

namespace engine {

using namespace TorqEngine;
class Painter;

// Plain texts and buttons over everything, for cheats and faults. To be called in `onGui` only; places count in pixels
// from the upper left corner.
class Gui {
public:
    struct Style {
        float fontSize = 20;
        Colour colour{1, 1, 1, 1};
    };
    static Style style(const std::string& name);
    static void label(const std::string& text);  // below the one before
    // True in the frame in which it is pressed.
    static bool button(Area area, const std::string& text, const Style& style);
    static bool button(Area area, const std::string& text) { return button(area, text, style("button")); }

    // For scripts: presses the button with this text when it is next drawn.
    static void press(const std::string& text);
    static bool shown(const std::string& text);  // a button or a label
    // Whether a button lies over this pixel, and so over whatever else is there.
    static bool covers(Vector2 pixel);

private:
    friend class Engine;
    friend class Window;
    static void begin();
    static void draw(Painter& painter);
};

}  // namespace engine
