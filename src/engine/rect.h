#pragma once

#include <array>

#include "engine/components.h"

namespace engine {

// The rectangle of a widget. Its corners hang on two anchors, given as parts of the parent's rectangle: together they
// fix a place, apart they let it stretch with the parent.
class Rect final : public Component {
public:
    Vector2 anchorMin() const { return anchorMin_; }
    Vector2 anchorMax() const { return anchorMax_; }
    void setAnchors(Vector2 min, Vector2 max);
    Vector2 pivot() const { return pivot_; }
    void setPivot(Vector2 pivot);

    // Where the pivot lies, seen from the anchors.
    Vector2 at() const { return lower_ + (upper_ - lower_) * pivot_; }
    void setAt(Vector2 at);
    Vector2 size() const { return size_; }
    void setSize(Vector2 size);
    // The offsets of the two corners from their anchors.
    Vector2 lower() const { return lower_; }
    void setLower(Vector2 lower);
    Vector2 upper() const { return upper_; }
    void setUpper(Vector2 upper);

    // Its own space: the pivot is the origin.
    Area area() const { return {-pivot_.x * size_.x, -pivot_.y * size_.y, size_.x, size_.y}; }
    // In pixels: lower left, upper left, upper right, lower right.
    std::array<Vector2, 4> corners() const;
    bool contains(Vector2 pixel) const;
    Vector2 toLocal(Vector2 pixel) const;

protected:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
    void onParentChanged() override;

private:
    friend class SceneObject;
    friend class Layout;
    friend class Canvas;

    Rect* asRect() override { return this; }
    Rect* parentRect() const;
    void followPlace();  // the object was moved by hand
    // Works out size and place from the parent's; true when the size has changed.
    bool resolve();
    void changed();

    Vector2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vector2 lower_{-50, -50}, upper_{50, 50};
    Vector2 size_{100, 100};
    bool marked_ = false;
    bool resized_ = false;  // since the last layout

    BOOST_DESCRIBE_CLASS(Rect, (Component), (), (), (anchorMin_, anchorMax_, pivot_, lower_, upper_, size_))
};

// A component that places the children of its rectangle.
class Arranger : public Component {
public:
    bool fit() const { return fit_; }
    void setFit(bool fit);

protected:
    friend class Layout;
    void onEnabled() override;
    void onDisabled() override;
    void rearrange();

    virtual Vector2 contentSize() const = 0;
    virtual void arrange() = 0;
    std::vector<Rect*> rows() const;  // the active children
    static void place(Rect& child, Area area);

    bool fit_ = false;  // the own size follows the content's

    BOOST_DESCRIBE_CLASS(Arranger, (Component), (), (fit_), ())
};

// Puts active children into equal cells, row by row from the upper left.
class Grid final : public Arranger {
public:
    Vector2 cell() const { return cell_; }
    void setCell(Vector2 cell);
    Vector2 spacing() const { return spacing_; }
    float padding() const { return padding_; }
    int columns() const { return columns_; }
    void setColumns(int columns);

private:
    Vector2 contentSize() const override;
    void arrange() override;
    int columnsNow() const;

    Vector2 cell_{100, 100}, spacing_;
    float padding_ = 0;
    int columns_ = 0;  // 0: as many as fit

    BOOST_DESCRIBE_CLASS(Grid, (Arranger), (), (), (cell_, spacing_, padding_, columns_))
};

// Puts active children one after the other, in their own sizes.
class Stack final : public Arranger {
    Vector2 contentSize() const override;
    void arrange() override;

    bool vertical_ = true;
    float spacing_ = 0, padding_ = 0;
    float align_ = 0.5f;  // across: 0 is left or bottom, 1 is right or top

    BOOST_DESCRIBE_CLASS(Stack, (Arranger), (), (), (vertical_, spacing_, padding_, align_))
};

// Works out sizes from the leaves up and places from the top down, once a frame, for what has changed or was marked.
class Layout {
public:
    static void mark(const Link<Rect>& rect);

private:
    friend class Engine;
    friend class Rect;
    friend class Arranger;
    static void run();
};

}  // namespace engine
