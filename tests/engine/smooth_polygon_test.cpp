/*
 * Draws a small turned picture into a larger one with drawSmoothly and checks that its edges rise
 * gradually. The helper returns the red values by row and column, and the test looks for the
 * largest jump between neighbours at several angles, given in radians.
 */
#include "engine/smooth_polygon.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

using namespace engine;

namespace {

constexpr int side = 10, size = 100;

// A white square with a clear edge, four times as large and turned around the middle of a black picture.
std::array<std::array<int, size>, size> turned(float angle) {
    SDL_Surface* square = SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_BGRA32);
    // The clear edge is white too, so that mixing it with the inside changes only the opacity and
    // not the colour.
    SDL_FillRect(square, nullptr, SDL_MapRGBA(square->format, 255, 255, 255, 0));
    const SDL_Rect inner{1, 1, side - 2, side - 2};
    SDL_FillRect(square, &inner, SDL_MapRGBA(square->format, 255, 255, 255, 255));
    SDL_Surface* target = SDL_CreateRGBSurfaceWithFormat(0, size, size, 32, SDL_PIXELFORMAT_RGB888);
    std::array<SDL_Vertex, 4> corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The corners go around the square: (0,0), (1,0), (1,1), (0,1). Unturned, they land on 30
        // and 70 in the target.
        const float u = i == 1 || i == 2 ? 1 : 0, v = i < 2 ? 0 : 1, x = (u - 0.5f) * 4 * side,
                    y = (v - 0.5f) * 4 * side;
        corners[i] = {{size / 2 + x * std::cos(angle) - y * std::sin(angle),
                       size / 2 + x * std::sin(angle) + y * std::cos(angle)},
                      {255, 255, 255, 255},
                      {u, v}};
    }
    drawSmoothly(*target, {0, 0, size, size}, *square, corners);
    std::array<std::array<int, size>, size> reds;
    // In this format red is the third byte of a pixel on little-endian machines. Rows are pitch
    // bytes apart, which may be more than their pixels need.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            reds[y][x] = static_cast<const Uint8*>(target->pixels)[y * target->pitch + x * 4 + 2];
    SDL_FreeSurface(square);
    SDL_FreeSurface(target);
    return reds;
}

}  // namespace

TEST(SmoothPolygon, ATurnedPictureHasNoSteps) {
    for (const float angle : {0.0f, 0.2f, 0.8f, 1.6f, 3.5f}) {
        const auto reds = turned(angle);
        EXPECT_EQ(reds[size / 2][size / 2], 255) << angle;
        EXPECT_EQ(reds[2][2], 0) << angle;
        int steepest = 0;
        for (int y = 1; y < size; ++y)
            for (int x = 1; x < size; ++x)
                steepest =
                    std::max({steepest, std::abs(reds[y][x] - reds[y][x - 1]), std::abs(reds[y][x] - reds[y - 1][x])});
        // One pixel of the square covers four of the target, so a gradual edge climbs by about 255
        // / 4 = 64 a pixel, while a hard one jumps by 255.
        EXPECT_LT(steepest, 100) << angle;
    }
}
