#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene_object.h"

namespace engine {

// A list of what a player's hand does, one verb a line: drives a run for tests and pictures. A line that fails ends the
// run with exit code 1; a headless run also ends with its script.
class Script {
public:
    // Called once a frame until it says that the line is done. Throws to fail.
    using Waiting = std::function<bool()>;
    using Verb = std::function<Waiting(std::string_view arguments)>;
    // Adds a verb of the game's own.
    static void add(const std::string& verb, Verb meaning);

    // The visible object that a name means: any tail of its path that fits one object, "row[2]" for the third.
    static Link<SceneObject> find(std::string_view name);
    // What a player reads on it, or else the name of its picture in the world.
    static std::string textOf(const SceneObject& object);
    // Everything visible as a tree.
    static std::string dump(const Link<SceneObject>& from = {});

private:
    friend class Engine;
    static void open(const std::string& file);
    static void step();
};

}  // namespace engine
