#include "engine/smooth_polygon.h"

#include <algorithm>
#include <cmath>

#include "core/vectors.h"

namespace engine {
namespace {

using namespace TorqEngine;

constexpr Uint32 opaque = 0xFF000000;

// All four channels at once; `part` of 256 comes from the second colour.
Uint32 mixed(Uint32 first, Uint32 second, Uint32 part) {
    constexpr Uint32 even = 0x00FF00FF;
    const Uint32 low = ((first & even) * (256 - part) + (second & even) * part) >> 8 & even;
    const Uint32 high = ((first >> 8 & even) * (256 - part) + (second >> 8 & even) * part) & ~even;
    return low | high;
}

Uint32 tinted(Uint32 colour, SDL_Color shade) {
    const auto channel = [&](int shift, Uint32 strength) { return (colour >> shift & 255) * strength / 255 << shift; };
    return channel(0, shade.b) | channel(8, shade.g) | channel(16, shade.r) | channel(24, shade.a);
}

// The pixels whose centres lie from `low` to `high`.
std::pair<int, int> between(float low, float high, int first, int count) {
    return {std::max(first, static_cast<int>(std::ceil(low - 0.5f))),
            std::min(first + count, static_cast<int>(std::ceil(high - 0.5f)))};
}

}  // namespace

void drawSmoothly(SDL_Surface& target, const SDL_Rect& clip, const SDL_Surface& picture,
                  std::span<const SDL_Vertex> corners) {
    SDL_Rect room{0, 0, target.w, target.h};
    if (!SDL_IntersectRect(&room, &clip, &room)) return;
    const auto place = [&](std::size_t i) { return Vector2{corners[i].position.x, corners[i].position.y}; };
    const auto source = [&](std::size_t i) {
        return Vector2{corners[i].tex_coord.x * static_cast<float>(picture.w),
                       corners[i].tex_coord.y * static_cast<float>(picture.h)};
    };
    const Vector2 a = place(1) - place(0), b = place(2) - place(0);
    const float area = a.x * b.y - a.y * b.x;
    if (std::abs(area) < 0.001f) return;
    // How far one pixel to the right, and one down, leads on the picture.
    const Vector2 fromA = source(1) - source(0), fromB = source(2) - source(0);
    const Vector2 right = (fromA * b.y - fromB * a.y) / area, down = (fromB * a.x - fromA * b.x) / area;

    const SDL_Color shade = corners[0].color;
    const bool plain = (shade.r & shade.g & shade.b & shade.a) == 255;
    const auto* pixels = static_cast<const Uint32*>(picture.pixels);
    const int pitch = picture.pitch / 4;

    float top = place(0).y, bottom = top;
    for (std::size_t i = 1; i < corners.size(); ++i) {
        top = std::min(top, place(i).y);
        bottom = std::max(bottom, place(i).y);
    }
    const auto [firstRow, endRow] = between(top, bottom, room.y, room.h);
    for (int row = firstRow; row < endRow; ++row) {
        const float height = static_cast<float>(row) + 0.5f;
        float start = 1e9f, end = -1e9f;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Vector2 from = place(i), to = place((i + 1) % corners.size());
            if ((from.y <= height) == (to.y <= height)) continue;
            const float x = from.x + (height - from.y) / (to.y - from.y) * (to.x - from.x);
            start = std::min(start, x);
            end = std::max(end, x);
        }
        const auto [first, past] = between(start, end, room.x, room.w);
        if (first >= past) continue;
        // On the picture, in parts of 65536.
        const Vector2 at = source(0) + right * (static_cast<float>(first) + 0.5f - place(0).x) +
                           down * (height - place(0).y) - Vector2{0.5f, 0.5f};
        auto u = static_cast<std::int64_t>(at.x * 65536), v = static_cast<std::int64_t>(at.y * 65536);
        const auto stepU = static_cast<std::int64_t>(right.x * 65536),
                   stepV = static_cast<std::int64_t>(right.y * 65536);
        auto* to = reinterpret_cast<Uint32*>(static_cast<Uint8*>(target.pixels) + row * target.pitch) + first;
        for (int column = first; column < past; ++column, ++to, u += stepU, v += stepV) {
            const auto inside = [](std::int64_t at, int size) { return std::clamp<std::int64_t>(at, 0, size - 1); };
            const auto x = inside(u >> 16, picture.w), nextX = inside((u >> 16) + 1, picture.w);
            const Uint32* upper = pixels + inside(v >> 16, picture.h) * pitch;
            const Uint32* lower = pixels + inside((v >> 16) + 1, picture.h) * pitch;
            if (((upper[x] | upper[nextX] | lower[x] | lower[nextX]) & opaque) == 0) continue;
            Uint32 colour = upper[x];
            if (colour != upper[nextX] || colour != lower[x] || colour != lower[nextX]) {  // drawings are mostly flat
                const auto partX = static_cast<Uint32>(u >> 8 & 255), partY = static_cast<Uint32>(v >> 8 & 255);
                colour = mixed(mixed(colour, upper[nextX], partX), mixed(lower[x], lower[nextX], partX), partY);
            }
            if (!plain) colour = tinted(colour, shade);
            const Uint32 strength = colour >> 24;
            *to = strength == 255 ? colour : mixed(*to, colour | opaque, strength + (strength >> 7));
        }
    }
}

}  // namespace engine
