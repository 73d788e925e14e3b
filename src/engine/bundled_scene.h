#pragma once

#include "engine/resources.h"

namespace engine {

// Like `Scene::load`, for a scene that a bundle has brought.
Ref<Operation> loadScene(const Ref<SceneFile>& scene, bool additive);

}  // namespace engine
