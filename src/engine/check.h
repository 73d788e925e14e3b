#pragma once

#include <functional>

#include "engine/scene_object.h"

namespace engine {

// Loads everything that the game ships and logs an error for whatever is wrong with it: what no player should find.
class Check {
public:
    // First of all: templates and texts name the sprites of atlases.
    static void bindAtlases();
    // `look` sees every object of every template and scene.
    static void content(const std::function<void(const SceneObject&)>& look);
    static int errors();  // that have been logged
};

}  // namespace engine
