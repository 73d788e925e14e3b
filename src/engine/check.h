#pragma once

#include <functional>

#include "engine/scene_object.h"

namespace engine {

// Loads everything that the game ships and logs an error for whatever is wrong with it: what no player should find.
class Check {
public:
    // `look` sees every object of every template and scene. Returns how many errors there were, its own included.
    static int content(const std::function<void(const SceneObject&)>& look);
};

}  // namespace engine
