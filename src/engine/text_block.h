#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/font.h"
#include "engine/painter.h"

namespace engine {

// A text broken into lines and ready to be drawn. Knows the tags of rich texts: <sprite name=…>, <color=#RRGGBB>,
// <size=80%>.
class TextBlock {
public:
    struct Look {
        Ref<Font> font;
        float size = 40;
        float width = 0;  // to break at; 0 for a single line
        bool rich = false;
        Vector2 align{0.5f, 0.5f};  // 0 is left and bottom, 1 right and top
    };
    TextBlock() = default;
    TextBlock(std::string_view text, const Look& look);

    Vector2 size() const { return size_; }
    // `area` in the painter's local space.
    void draw(Painter& painter, Area area, const Painter::Paint& paint, const Material* material) const;

private:
    struct Piece {
        Font::Run run;
        Ref<Sprite> sprite;
        Colour colour;
        bool coloured = false;
        float size = 0, width = 0;
        bool breakable = false;  // a line may end behind it
        bool space = false;
    };
    struct Line {
        std::vector<Piece> pieces;
        float width = 0;
        float size = 0;  // of its largest piece
    };
    std::vector<Piece> pieces(std::string_view text, const Look& look) const;
    void breakLines(std::vector<Piece> paragraph, bool fromEnd);
    static void join(std::vector<Piece>& pieces);

    Look look_;
    std::vector<Line> lines_;
    Vector2 size_;
    mutable float density_ = 0, lastDensity_ = 0;  // its letters were made for the first
};

}  // namespace engine
