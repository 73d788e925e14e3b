#pragma once

namespace engine {

// Names the engine's component classes and kinds of assets, so that templates can use them.
void registerEngineClasses();

}  // namespace engine
