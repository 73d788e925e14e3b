#pragma once

#include <SDL_render.h>

#include <span>

namespace engine {

// Draws a convex piece of a picture into memory, the way a graphics card does it: smooth wherever the picture is
// turned, mirrored or stretched. The corners are those that `SDL_RenderGeometry` takes; all have the first one's
// colour.
void drawSmoothly(SDL_Surface& target, const SDL_Rect& clip, const SDL_Surface& picture,
                  std::span<const SDL_Vertex> corners);

}  // namespace engine
