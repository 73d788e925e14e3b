#pragma once

#include <SDL_render.h>

#include <span>
#include <vector>

#include "core/vectors.h"
#include "engine/sprite.h"
#include "engine/transform.h"

namespace engine {

// Draws textured triangles in one picture. Places are given in a local space that `setSpace` puts somewhere in the
// window; pixels count from the lower left. Triangles of one texture go to the renderer together.
class Painter {
public:
    // `scale`: real pixels to one of the window's. `memory` is what the renderer draws into without a graphics card.
    // Without a renderer it only tells what would be drawn.
    Painter(SDL_Renderer* renderer, Vector2 window, float scale, SDL_Surface* memory);
    ~Painter() { flush(); }

    Vector2 window() const { return window_; }
    float scale() const { return scale_; }
    void setSpace(const Transform& toPixels) { space_ = warps_.empty() ? toPixels : warps_.back() * toPixels; }
    // Everything until `popWarp` is drawn larger or smaller around a pixel.
    void pushWarp(Vector2 pixel, float scale);
    void popWarp() { warps_.pop_back(); }
    const Transform& space() const { return space_; }
    void setPlainSpace(const Transform& space) { space_ = space; }  // one that `space()` gave
    // How many real pixels one unit of the local space takes.
    float density() const;
    // Two equal pictures have the same trace.
    std::uint64_t trace() const { return trace_; }

    // Only what lies inside is drawn; clips inside of clips narrow each other.
    void pushClip(Area pixels);
    void popClip();
    bool visible(Area local) const;

    struct Paint {
        Colour colour;
        float grey = 0;
    };
    // `source` in the texture's pixels, from the upper left.
    void picture(const Texture& texture, Area source, Area target, const Paint& paint);
    // A sprite stretched over an area: its border keeps its width.
    void sprite(const Sprite& sprite, Area target, const Paint& paint);
    void tiled(const Sprite& sprite, Area target, const Paint& paint);
    struct Corner {
        Vector2 place;
        Vector2 source;
    };
    void polygon(const Texture& texture, std::span<const Corner> corners, const Paint& paint);
    // A picture made for this density, which keeps texts sharp while it is the painter's. `origin`, counted from its
    // upper left, comes to lie at `place`.
    void sharp(const Texture& texture, Vector2 place, Vector2 origin, float density, const Paint& paint);

private:
    void layer(const Texture& texture, bool grey, int halvings, std::span<const Corner> corners, Colour colour);
    void copyInMemory(const Texture& texture, SDL_Texture* picture, std::span<const Corner> corners, SDL_Color shade);
    void drawInMemory();
    Vector2 realPixel(Vector2 local) const;  // from the upper left
    int halvingsAt(float size) const;        // `size`: real pixels to one of the texture's
    void flush();
    void applyClip();
    void note(const Texture& texture, bool grey, std::span<const Corner> corners, SDL_Color shade);

    std::uint64_t trace_ = 1;
    SDL_Renderer* renderer_;
    Vector2 window_;
    float scale_;
    SDL_Surface* memory_;
    Transform space_;
    bool whole_ = false;  // corners lie on whole pixels
    int halvings_ = -1;   // of the pieces of one sprite
    std::vector<Area> clips_;
    SDL_Rect clip_{};  // the innermost, in real pixels
    std::vector<Transform> warps_;
    SDL_Texture* texture_ = nullptr;  // of the waiting triangles
    std::vector<SDL_Vertex> vertices_;
    std::vector<int> indices_;
};

}  // namespace engine
