#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/shared_bytes.h"
#include "engine/material.h"
#include "engine/texture.h"

struct _TTF_Font;

namespace engine {

// A font for all languages: a list of font files, asked in order for each character. Pictures of text runs are kept
// and reused.
class Font final : public Object {
public:
    static Ref<Font> parse(std::string name, std::string_view json);
    ~Font() override;

    const std::string& name() const { return name_; }
    std::string toString() const override { return "font " + name_; }
    const Ref<Material>& material() const { return material_; }

    // Splits a text into runs that one file can show.
    struct Run {
        std::string text;
        int face;
    };
    std::vector<Run> runs(std::string_view text) const;
    float width(const Run& run, float size) const;
    // From the baseline, for a whole line.
    float ascent(float size) const;
    float descent(float size) const;

    struct Picture {
        Ref<Texture> texture;
        Vector2 origin;  // of the baseline's start, in pixels from the upper left
    };
    // In white, `pixels` high, with its outline if that is above 0.
    const Picture& picture(const Run& run, int pixels, int outline) const;

private:
    struct Face {
        std::string file;
        int index = 0;
        std::string script;
        SharedBytes bytes;  // once it is needed: every size reads the same ones
    };
    _TTF_Font* open(int face, int pixels, int outline) const;
    void close() const;

    std::string name_;
    mutable std::vector<Face> faces_;
    Ref<Material> material_;
    mutable std::map<std::tuple<int, int, int>, _TTF_Font*> open_;
    // Those of the last while, and of the while before: what neither needs is dropped.
    mutable std::map<std::tuple<int, int, int, std::string>, Picture> pictures_, formerPictures_;
    mutable std::map<char32_t, int> faceOf_;
};

}  // namespace engine
