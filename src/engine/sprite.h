#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/vectors.h"
#include "engine/texture.h"
#include "events/smart_event.h"

namespace engine {

// A named picture. One of its texture's pixels is one canvas unit; the border keeps its width when it is stretched.
class Sprite final : public Object {
public:
    struct Border {
        float left = 0, bottom = 0, right = 0, top = 0;
        bool any() const { return left > 0 || bottom > 0 || right > 0 || top > 0; }
    };

    std::string name;
    std::string atlas;
    Ref<Texture> texture;  // none until its atlas has come
    Vector2 size;
    Border border;

    Area whole() const { return {0, 0, size.x, size.y}; }

    // "atlas/name". The sprites of an atlas that is not there yet show nothing until it comes.
    static Ref<Sprite> named(std::string_view path);
    static Ref<Sprite> of(Ref<Texture> texture);
    // Those that were named and that no atlas has brought.
    static std::vector<std::string> missing();

    std::string toString() const override { return atlas + "/" + name; }
};

// Sprites that are loaded together. Each has a texture of its own, so that only what is shown takes memory.
class SpriteAtlas final : public Object {
public:
    explicit SpriteAtlas(std::string name) : name_(std::move(name)) {}

    const std::string& name() const { return name_; }
    Ref<Sprite> sprite(std::string_view name) const;  // or none
    const std::map<std::string, Ref<Sprite>, std::less<>>& sprites() const { return sprites_; }
    void add(Ref<Sprite> sprite);

    using Answer = Procedure<Ref<SpriteAtlas>>;
    // Raised once for each atlas that templates name and nobody has brought yet.
    static SmartEvent<std::string, Answer>& requested();
    static SmartEvent<Ref<SpriteAtlas>>& registered();

    // A sprite of that name in any registered atlas, or none.
    static Ref<Sprite> find(std::string_view name);

    // Gives its pictures to all sprites that waited for it.
    static void bind(const Ref<SpriteAtlas>& atlas);

private:
    std::string name_;
    std::map<std::string, Ref<Sprite>, std::less<>> sprites_;
};

}  // namespace engine
