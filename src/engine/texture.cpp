#include "engine/texture.h"

#include <SDL_image.h>

#include <algorithm>

#include "engine/log.h"

namespace engine {
namespace {

int generation = 1;  // of the renderer

SDL_Surface* blank(int width, int height) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(surface, nullptr, 0xFFFFFFFF);
    return surface;
}

SDL_Surface* greyed(SDL_Surface* source) {
    SDL_Surface* grey = SDL_DuplicateSurface(source);
    for (int y = 0; y < grey->h; ++y) {
        auto* pixel = static_cast<Uint8*>(grey->pixels) + y * grey->pitch;
        for (int x = 0; x < grey->w; ++x, pixel += 4)
            pixel[0] = pixel[1] = pixel[2] = static_cast<Uint8>((pixel[0] * 54 + pixel[1] * 183 + pixel[2] * 19) >> 8);
    }
    return grey;
}

}  // namespace

Texture::Texture(int width, int height) : surface_(blank(width, height)) {}
Texture::~Texture() { release(); }

void Texture::release() {
    for (SDL_Texture*& card : cards_)
        if (SDL_Texture* texture = std::exchange(card, nullptr); texture && generation_ == generation) SDL_DestroyTexture(texture);
    SDL_FreeSurface(std::exchange(surface_, nullptr));
}

bool Texture::load(std::string_view bytes) {
    SDL_Surface* loaded = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
    SDL_Surface* converted = loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(loaded);
    release();
    surface_ = converted ? converted : blank(8, 8);
    return converted != nullptr;
}

int Texture::width() const { return surface_->w; }
int Texture::height() const { return surface_->h; }

float Texture::alphaAt(int x, int y) const {
    x = std::clamp(x, 0, width() - 1);
    y = std::clamp(y, 0, height() - 1);
    return static_cast<float>((static_cast<const Uint8*>(surface_->pixels) + y * surface_->pitch)[x * 4 + 3]) / 255;
}

SDL_Texture* Texture::onCard(SDL_Renderer* renderer, bool grey) const {
    if (generation_ != generation) {
        generation_ = generation;
        cards_[0] = cards_[1] = nullptr;
    }
    SDL_Texture*& card = cards_[grey];
    if (!card) {
        SDL_Surface* source = grey ? greyed(surface_) : surface_;
        card = SDL_CreateTextureFromSurface(renderer, source);
        if (grey) SDL_FreeSurface(source);
        if (!card) Log::error(std::string("A texture cannot be made: ") + SDL_GetError());
        SDL_SetTextureBlendMode(card, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(card, SDL_ScaleModeLinear);
    }
    return card;
}

void Texture::forgetCard() { ++generation; }

}  // namespace engine
