#pragma once

#include <string>
#include <vector>

#include "core/vectors.h"

namespace engine {

using namespace TorqEngine;

// The window, or the size of the one that a headless run pretends to have.
class Window {
public:
    static Vector2 size();  // in pixels
    // Draws the present frame: into the window, or in memory without one.
    static void draw();
    // Draws it and writes the picture as PNG.
    static void shoot(const std::string& file);
    // Whether the player is typing, for keyboards that come and go.
    static void setTyping(bool typing);

    // Says something in a window of its own: for a game that can't start.
    static void tell(const std::string& message);

private:
    friend class Engine;
    enum class Change { Focused, Unfocused, Minimised, Restored, Resized, Closed };
    static void open(Vector2 size, bool headless);
    static void resize(Vector2 size);
    static std::vector<Change> poll();  // passes pointer and keys on to `Input`
    static void show();
    static std::uint64_t draw(float scale);
};

}  // namespace engine
