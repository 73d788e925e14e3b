#pragma once

#include "engine/painter.h"
#include "engine/rect.h"
#include "engine/resources.h"
#include "engine/text_block.h"

namespace engine {

// Whatever takes part in drawing.
class Visual : public Component {
protected:
    friend class Drawing;
    Visual* asVisual() override { return this; }

    // Before and after everything on this object and below it.
    virtual void enter(Painter&, float& /*alpha*/) {}
    virtual void leave(Painter&) {}
    virtual void draw(Painter&, float /*alpha*/) {}
    // What lies below `pixel`, if anything does, is found by the widgets' tree; these narrow it.
    virtual bool letsIn(Vector2) const { return true; }
    virtual bool isHit(Vector2) const { return false; }

    BOOST_DESCRIBE_CLASS(Visual, (Component), (), (), ())
};

// Anything with a picture. Works on screens and in the scene, where one unit of its size is 0.01 of the world's.
class Graphic : public Visual {
public:
    Colour colour() const { return colour_; }
    void setColour(Colour colour) { colour_ = colour; }
    const Ref<Material>& material() const { return material_; }
    void setMaterial(Ref<Material> material) { material_ = std::move(material); }
    bool hit() const { return hit_; }  // a pointer finds it
    void setHit(bool hit) { hit_ = hit; }
    int sortingOrder() const { return sortingOrder_; }  // in the scene: higher lies on top
    void setSortingOrder(int order) { sortingOrder_ = order; }

    // Its rectangle on screens, its own size in the scene; the object's place is the origin.
    virtual Area area() const;

protected:
    bool isHit(Vector2 pixel) const override;
    Painter::Paint paint(float alpha) const;

    Colour colour_;
    Ref<Material> material_;
    bool hit_ = false;
    int sortingOrder_ = 0;

    BOOST_DESCRIBE_CLASS(Graphic, (Visual), (), (colour_, material_, hit_, sortingOrder_), ())
};

enum class FillFrom { Left, Right, Bottom, Top, Clock };
BOOST_DESCRIBE_ENUM(FillFrom, Left, Right, Bottom, Top, Clock)

// A sprite in a widget's rectangle. Without a sprite it draws nothing.
class Image : public Graphic {
public:
    Image() { hit_ = true; }

    const Ref<Sprite>& sprite() const { return sprite_; }
    void setSprite(Ref<Sprite> sprite) { sprite_ = std::move(sprite); }
    float fill() const { return fill_; }  // the part that shows, from 0 to 1
    void setFill(float fill) { fill_ = fill; }
    void setFillFrom(FillFrom from) { fillFrom_ = from; }
    void setHitAlpha(float alpha) { hitAlpha_ = alpha; }
    Area area() const override;  // in the scene the sprite's own size

private:
    void draw(Painter& painter, float alpha) override;
    bool isHit(Vector2 pixel) const override;
    Area pictureArea() const;

    Ref<Sprite> sprite_;
    float fill_ = 1;
    FillFrom fillFrom_ = FillFrom::Left;
    bool keepShape_ = false;
    float hitAlpha_ = 0;  // clearer points let a tap through

    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (), (sprite_, fill_, fillFrom_, keepShape_, hitAlpha_))
};

// A texture in a widget's rectangle.
class RawImage final : public Graphic {
public:
    RawImage() { hit_ = true; }

    const Ref<Texture>& texture() const { return texture_; }
    void setTexture(Ref<Texture> texture) { texture_ = std::move(texture); }
    Area part() const { return part_; }
    void setPart(Area part) { part_ = part; }  // 0 to 1; beyond that the picture repeats

private:
    void draw(Painter& painter, float alpha) override;

    Ref<Texture> texture_;
    Area part_{0, 0, 1, 1};

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (texture_, part_))
};

// A text in a widget's rectangle, or at an object's place in the scene.
class Text : public Graphic {
public:
    const std::string& text() const { return text_; }
    void setText(std::string text);
    const Ref<Font>& font() const { return font_; }
    void setFont(Ref<Font> font);  // its material comes with it
    float fontSize() const { return fontSize_; }
    void setFontSize(float size);

protected:
    void draw(Painter& painter, float alpha) override;
    virtual bool rich() const { return false; }

private:
    const TextBlock& block() const;

    std::string text_;
    Ref<Font> font_;
    float fontSize_ = 40;
    std::string align_ = "centre";
    bool shrink_ = true;  // long translations down to 60 % of their size
    bool wrap_ = true;
    mutable bool built_ = false;
    mutable Vector2 builtFor_;
    mutable TextBlock block_;

    BOOST_DESCRIBE_CLASS(Text, (Graphic), (), (), (text_, font_, fontSize_, align_, shrink_, wrap_))
};

// The same with tags: <sprite name=clock3>, <color=#RRGGBB>, <size=80%>.
class RichText final : public Text {
    bool rich() const override { return true; }
    BOOST_DESCRIBE_CLASS(RichText, (Text), (), (), ())
};

// A sprite in the scene. Bars fill by their size, away from the pivot.
class SpriteRenderer final : public Graphic {
public:
    const Ref<Sprite>& sprite() const { return sprite_; }
    void setSprite(Ref<Sprite> sprite);
    Vector2 size() const { return size_ == Vector2{} && sprite_ ? sprite_->size : size_; }
    void setSize(Vector2 size) { size_ = size; }
    bool flipX() const { return flipX_; }
    bool flipY() const { return flipY_; }
    void setFlip(bool x, bool y) { flipX_ = x, flipY_ = y; }
    Area area() const override;

private:
    void enter(Painter& painter, float& alpha) override;
    void leave(Painter& painter) override;
    void draw(Painter& painter, float alpha) override;

    Ref<Sprite> sprite_;
    bool flipX_ = false, flipY_ = false, tiled_ = false;
    Vector2 size_;  // none: the sprite's own
    Vector2 pivot_{0.5f, 0.5f};
    Link<Graphic> clip_;  // it shows only inside of this one, which may itself be hidden
    bool clipped_ = false;

    BOOST_DESCRIBE_CLASS(SpriteRenderer, (Graphic), (), (), (sprite_, flipX_, flipY_, tiled_, size_, pivot_, clip_))
};

// Opacity and use of everything below it.
class CanvasGroup final : public Visual {
public:
    float alpha() const { return alpha_; }
    void setAlpha(float alpha) { alpha_ = alpha; }
    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable) { interactable_ = interactable; }
    bool blocksHits() const { return blocksHits_; }
    void setBlocksHits(bool blocks) { blocksHits_ = blocks; }

private:
    void enter(Painter&, float& alpha) override { alpha *= alpha_; }
    bool letsIn(Vector2) const override { return blocksHits_; }

    float alpha_ = 1;
    bool interactable_ = true, blocksHits_ = true;

    BOOST_DESCRIBE_CLASS(CanvasGroup, (Visual), (), (), (alpha_, interactable_, blocksHits_))
};

// What is below it is drawn and hit only inside its rectangle.
class Mask final : public Visual {
    void enter(Painter& painter, float&) override;
    void leave(Painter& painter) override { painter.popClip(); }
    bool letsIn(Vector2 pixel) const override { return object().rect()->contains(pixel); }

    BOOST_DESCRIBE_CLASS(Mask, (Visual), (), (), ())
};

// Soft masks are drawn as plain ones; their shaders are only kept.
class SoftMask {
public:
    static void registerShader(const std::string& name, const Ref<Shader>& shader);
};

// The root of a screen's widgets, always over the scene. 1080 × 1920 units always fit the window.
class Canvas final : public Component {
public:
    int order() const { return order_; }
    void setOrder(int order) { order_ = order; }
    Vector2 pixels() const;
    static float factor();  // pixels to one unit, and so the scale of every canvas
    // A pixel of the window in the space of a widget.
    Vector2 toLocal(Vector2 pixel, const Rect& rect) const { return rect.toLocal(pixel); }

    // All of them, the lowest first.
    static std::vector<Link<Canvas>> all();

private:
    friend class Engine;
    void onCreated() override;
    void onDestroyed() override;
    void fitWindow();
    static void fitAll();

    int order_ = 0;

    BOOST_DESCRIBE_CLASS(Canvas, (Component), (), (), (order_))
};

// The picture of a frame: cameras, then canvases, then the GUI pass.
class Drawing {
public:
    static void draw(Painter& painter);
    // The topmost widget below a pixel that wants to be hit.
    static Link<SceneObject> widgetAt(Vector2 pixel);

private:
    static void drawTree(Painter& painter, const SceneObject& object, float alpha);
    static void drawScene(Painter& painter, const class Camera& camera);
    static Link<SceneObject> hitBelow(const SceneObject& object, Vector2 pixel);
};

}  // namespace engine
