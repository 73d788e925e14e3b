#include "engine/graphic.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/process_wide.h"
#include "engine/camera.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/window.h"

namespace engine {
namespace {

constexpr float sceneUnit = 0.01f;  // of the world to one of a drawing

ProcessWide<std::vector<Link<Canvas>>> canvases;
ProcessWide<std::map<std::string, Ref<Shader>>> maskShaders;

Area boxOf(const std::array<Vector2, 4>& corners) {
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

// "top left", "right" … as parts of what is left over.
Vector2 alignmentOf(std::string_view text) {
    const auto has = [&](std::string_view word) { return text.find(word) != std::string_view::npos; };
    return {has("left") ? 0.0f : has("right") ? 1.0f : 0.5f, has("bottom") ? 0.0f : has("top") ? 1.0f : 0.5f};
}

}  // namespace

Area Graphic::area() const {
    const Rect* rect = object().rect();
    return rect ? rect->area() : Area{};
}

bool Graphic::isHit(Vector2 pixel) const { return hit_ && object().rect() && object().rect()->contains(pixel); }

Painter::Paint Graphic::paint(float alpha) const {
    Painter::Paint paint{colour_, material_ ? material_->get<float>("grey") : 0};
    paint.colour.a *= alpha;
    return paint;
}

Area Image::area() const {
    if (object().rect() || !sprite_) return Graphic::area();
    return {-sprite_->size.x / 2, -sprite_->size.y / 2, sprite_->size.x, sprite_->size.y};
}

Area Image::pictureArea() const {
    Area area = this->area();
    if (!keepShape_ || !sprite_ || sprite_->size.x <= 0 || sprite_->size.y <= 0) return area;
    const float scale = std::min(area.width / sprite_->size.x, area.height / sprite_->size.y);
    const Vector2 size = sprite_->size * scale, centre = area.centre();
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
}

void Image::draw(Painter& painter, float alpha) {
    if (!sprite_ || !sprite_->texture || fill_ <= 0) return;
    const Area area = pictureArea();
    const Painter::Paint paint = this->paint(alpha);
    if (fill_ >= 1) return painter.sprite(*sprite_, area, paint);
    const Vector2 size = sprite_->size;
    if (fillFrom_ == FillFrom::Clock) {
        // A fan from the middle: from twelve o'clock to where the fill ends, with the corners on the way.
        const auto corner = [&](float part) {
            const float angle = part * 2 * std::numbers::pi_v<float>;
            const float x = std::sin(angle), y = std::cos(angle), reach = 0.5f / std::max(std::abs(x), std::abs(y));
            const Vector2 at{0.5f + x * reach, 0.5f + y * reach};
            return Painter::Corner{{area.x + at.x * area.width, area.y + at.y * area.height},
                                   {at.x * size.x, (1 - at.y) * size.y}};
        };
        std::vector<Painter::Corner> fan{{area.centre(), size / 2}, corner(0)};
        for (const float part : {0.125f, 0.375f, 0.625f, 0.875f})
            if (part < fill_) fan.push_back(corner(part));
        fan.push_back(corner(fill_));
        painter.polygon(*sprite_->texture, fan, paint);
        return;
    }
    const bool across = fillFrom_ == FillFrom::Left || fillFrom_ == FillFrom::Right;
    if (sprite_->border.any()) {  // a bar with round ends shrinks instead of being cut
        Area part = area;
        if (across)
            part.width *= fill_;
        else
            part.height *= fill_;
        if (fillFrom_ == FillFrom::Right) part.x = area.right() - part.width;
        if (fillFrom_ == FillFrom::Top) part.y = area.top() - part.height;
        return painter.sprite(*sprite_, part, paint);
    }
    Area from = sprite_->whole(), to = area;
    if (across) {
        from.width *= fill_;
        to.width *= fill_;
    } else {
        from.height *= fill_;
        to.height *= fill_;
    }
    if (fillFrom_ == FillFrom::Right) from.x = size.x - from.width, to.x = area.right() - to.width;
    if (fillFrom_ == FillFrom::Bottom) from.y = size.y - from.height;
    if (fillFrom_ == FillFrom::Top) to.y = area.top() - to.height;
    painter.picture(*sprite_->texture, from, to, paint);
}

bool Image::isHit(Vector2 pixel) const {
    if (!Graphic::isHit(pixel)) return false;
    if (hitAlpha_ <= 0 || !sprite_ || !sprite_->texture) return true;
    const Area area = pictureArea();
    const Vector2 at = object().rect()->toLocal(pixel) - Vector2{area.x, area.y};
    if (at.x < 0 || at.y < 0 || at.x >= area.width || at.y >= area.height) return false;
    return sprite_->texture->alphaAt(static_cast<int>(at.x / area.width * sprite_->size.x),
                                     static_cast<int>((1 - at.y / area.height) * sprite_->size.y)) >= hitAlpha_;
}

void RawImage::draw(Painter& painter, float alpha) {
    if (!texture_) return;
    const Area area = this->area();
    const Vector2 size = texture_->size();
    const Painter::Paint paint = this->paint(alpha);
    // Cut where the picture starts anew.
    for (float y = part_.y; y < part_.top() - 1e-5f;) {
        const float top = std::min(std::floor(y + 1e-5f) + 1, part_.top());
        for (float x = part_.x; x < part_.right() - 1e-5f;) {
            const float right = std::min(std::floor(x + 1e-5f) + 1, part_.right());
            const float u = x - std::floor(x + 1e-5f), v = y - std::floor(y + 1e-5f);
            painter.picture(
                *texture_, {u * size.x, (1 - v - (top - y)) * size.y, (right - x) * size.x, (top - y) * size.y},
                {area.x + (x - part_.x) / part_.width * area.width, area.y + (y - part_.y) / part_.height * area.height,
                 (right - x) / part_.width * area.width, (top - y) / part_.height * area.height},
                paint);
            x = right;
        }
        y = top;
    }
}

void Text::setText(std::string text) {
    if (text_ == text) return;
    text_ = std::move(text);
    built_ = false;
}

void Text::setFont(Ref<Font> font) {
    if (font_ == font) return;
    font_ = std::move(font);
    material_ = {};
    built_ = false;
}

void Text::setFontSize(float size) {
    fontSize_ = size;
    built_ = false;
}

const TextBlock& Text::block() const {
    const Rect* rect = object().rect();
    const Vector2 room = rect ? rect->size() : Vector2{};
    if (built_ && builtFor_ == room) return block_;
    built_ = true;
    builtFor_ = room;
    const Ref<Font> font = font_ ? font_ : Resources::load<Font>("Font/Main");
    TextBlock::Look look{font, fontSize_, wrap_ ? room.x : 0, rich(), alignmentOf(align_)};
    const float least = fontSize_ * 0.6f;
    while (true) {
        block_ = TextBlock(text_, look);
        const bool fits = room.x <= 0 || (block_.size().x <= room.x + 0.5f && block_.size().y <= room.y + 0.5f);
        if (fits || !shrink_ || look.size <= least) return block_;
        look.size = std::max(least, look.size * 0.93f);
    }
}

void Text::draw(Painter& painter, float alpha) {
    if (text_.empty()) return;
    const TextBlock& block = this->block();
    const Material* material = material_                    ? material_.get()
                               : font_ && font_->material() ? font_->material().get()
                                                            : nullptr;
    Area area = this->area();
    if (!object().rect()) {  // in the scene: around its place
        const Vector2 align = alignmentOf(align_);
        area = {-block.size().x * align.x, -block.size().y * align.y, block.size().x, block.size().y};
    }
    block.draw(painter, area, paint(alpha), material);
}

void SpriteRenderer::setSprite(Ref<Sprite> sprite) { sprite_ = std::move(sprite); }

Area SpriteRenderer::area() const {
    const Vector2 size = this->size();
    return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

void SpriteRenderer::enter(Painter& painter, float&) {
    clipped_ = static_cast<bool>(clip_);
    if (!clipped_) return;
    Transform between = object().world().inverse() * clip_->object().world();
    if (!object().rect()) between.origin = between.origin * (1 / sceneUnit);
    const Transform toPixels = painter.space() * between;
    const Area area = clip_->area();
    const auto pixel = [&](float x, float y) { return Vector2(toPixels * Vector3{x, y}); };
    painter.pushClip(boxOf({pixel(area.x, area.y), pixel(area.x, area.top()), pixel(area.right(), area.top()),
                            pixel(area.right(), area.y)}));
}

void SpriteRenderer::leave(Painter& painter) {
    if (clipped_) painter.popClip();
}

void SpriteRenderer::draw(Painter& painter, float alpha) {
    if (!sprite_ || !sprite_->texture) return;
    Area area = this->area();
    if (flipX_) area = {area.right(), area.y, -area.width, area.height};
    if (flipY_) area = {area.x, area.top(), area.width, -area.height};
    if (tiled_)
        painter.tiled(*sprite_, area, paint(alpha));
    else if (flipX_ || flipY_)
        painter.picture(*sprite_->texture, sprite_->whole(), area, paint(alpha));
    else
        painter.sprite(*sprite_, area, paint(alpha));
}

void Mask::enter(Painter& painter, float&) { painter.pushClip(boxOf(object().rect()->corners())); }

void SoftMask::registerShader(const std::string& name, const Ref<Shader>& shader) { (*maskShaders)[name] = shader; }

Vector2 Canvas::pixels() const { return Window::size(); }
float Canvas::factor() { return std::min(Window::size().x / 1080, Window::size().y / 1920); }

void Canvas::onCreated() {
    object().getOrAdd<Rect>();
    canvases->push_back(this);
    fitWindow();
}

void Canvas::onDestroyed() {
    std::erase_if(*canvases, [](const auto& canvas) { return !canvas; });
}

void Canvas::fitWindow() {
    const Vector2 window = Window::size();
    const float factor = this->factor();
    Rect& rect = *object().rect();
    rect.setPivot({0.5f, 0.5f});
    object().setLocalScale({factor, factor, factor});
    object().setLocalPosition(Vector3(window / 2));
    rect.setSize(window / factor);
}

void Canvas::fitAll() {
    for (const auto& canvas : *canvases)
        if (canvas) canvas->fitWindow();
}

std::vector<Link<Canvas>> Canvas::all() {
    auto sorted = *canvases;
    std::erase_if(sorted,
                  [](const auto& canvas) { return !canvas || !canvas->object().active() || !canvas->enabled(); });
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& a, const auto& b) { return a->order() < b->order(); });
    return sorted;
}

void Drawing::draw(Painter& painter) {
    for (const auto& camera : Camera::all()) drawScene(painter, *camera);
    for (const auto& canvas : Canvas::all()) drawTree(painter, canvas->object(), 1);
}

void Drawing::drawScene(Painter& painter, const Camera& camera) {
    std::vector<Graphic*> graphics;
    const auto collect = [&](const auto& self, const SceneObject& object) -> void {
        if (!object.active() || (object.rect() && object.get<Canvas>())) return;
        for (const auto& component : object.components())
            if (auto graphic = dynamic_cast<Graphic*>(component->asVisual()); graphic && graphic->enabled())
                graphics.push_back(graphic);
        for (const auto& child : object.children()) self(self, *child);
    };
    for (const auto& object : Scene::top()) collect(collect, *object);
    std::stable_sort(graphics.begin(), graphics.end(),
                     [](auto a, auto b) { return a->sortingOrder() < b->sortingOrder(); });
    const Transform pixels = camera.pixels();
    const Transform unit = Transform::of({}, {}, {sceneUnit, sceneUnit, sceneUnit});
    for (Graphic* graphic : graphics) {
        painter.setSpace(pixels * graphic->object().world() * unit);
        float alpha = 1;
        guarded(graphic, [&] {
            graphic->enter(painter, alpha);
            graphic->draw(painter, alpha);
        });
        graphic->leave(painter);
    }
}

void Drawing::drawTree(Painter& painter, const SceneObject& object, float alpha) {
    if (!object.active()) return;
    const auto& components = object.components();
    for (const auto& component : components)
        if (Visual* visual = component->asVisual(); visual && visual->enabled()) visual->enter(painter, alpha);
    if (alpha > 0.001f) {
        for (const auto& component : components)
            if (Visual* visual = component->asVisual(); visual && visual->enabled()) {
                painter.setSpace(object.world());
                if (object.rect() && !painter.visible(object.rect()->area()) && object.rect()->size() != Vector2{})
                    continue;
                guarded(visual, [&] { visual->draw(painter, alpha); });
            }
        for (const auto& child : object.children()) drawTree(painter, *child, alpha);
    }
    for (const auto& component : components)
        if (Visual* visual = component->asVisual(); visual && visual->enabled()) visual->leave(painter);
}

Link<SceneObject> Drawing::widgetAt(Vector2 pixel) {
    const auto all = Canvas::all();
    for (auto canvas = all.rbegin(); canvas != all.rend(); ++canvas)
        if (const auto hit = hitBelow((*canvas)->object(), pixel)) return hit;
    return {};
}

Link<SceneObject> Drawing::hitBelow(const SceneObject& object, Vector2 pixel) {
    if (!object.active()) return {};
    for (const auto& component : object.components())
        if (const Visual* visual = component->asVisual(); visual && visual->enabled() && !visual->letsIn(pixel))
            return {};
    const auto& children = object.children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (const auto hit = hitBelow(**child, pixel)) return hit;
    for (const auto& component : object.components())
        if (const Visual* visual = component->asVisual(); visual && visual->enabled() && visual->isHit(pixel))
            return const_cast<SceneObject*>(&object);
    return {};
}

}  // namespace engine
