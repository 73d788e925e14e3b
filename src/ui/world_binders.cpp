/*
 * Applies scope properties to sprites, scales and colliders, and sends clicks back to the model.
 * Each monitorProperties calls its base first and then registers its own watches, whose lambdas
 * write to the engine object. A fill may be spread over frames by onFrame, and list rows are
 * placed anew whenever the set of rows changes.
 */
#include "ui/world_binders.h"

#include "engine/log.h"

namespace TorqStage::UI {

void SpriteBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    // This return leaves out the four watches below and no more: derived classes still register
    // their fill or flip watches after the call.
    if (!canChangeSprite_) return;
    watch<std::string>(BinderProperty::spriteNameProperty,
                       [this](const std::string& name) { mySprite_->setSprite(spriteNamed(name, object())); });
    watch<Ref<engine::Sprite>>(BinderProperty::spriteProperty,
                               [this](const Ref<engine::Sprite>& sprite) { mySprite_->setSprite(sprite); });
    watch<Colour>(BinderProperty::colorProperty, [this](Colour colour) { mySprite_->setColour(colour); });
    watch<Vector2>(ExtendedBinderProperty::spriteSizeProperty, [this](Vector2 size) { mySprite_->setSize(size); });
}

void StatefulSpriteBinder::doChangeState(const std::string& state) {
    // A null result means that the state has no entry; the sprite is then emptied and the renderer
    // switched off.
    const Ref<engine::Sprite>* sprite = find(state);
    mySprite_->setSprite(sprite ? *sprite : Ref<engine::Sprite>());
    mySprite_->setEnabled(sprite != nullptr);
}

void FillableSpriteBinder::onCreated() {
    SpriteBinder::onCreated();
    target_ = defaultSize_ = mySprite_->size();
}
void FillableSpriteBinder::onStarted() {
    setEnabled(false);  // there are steps only while it glides
    SpriteBinder::onStarted();
    // If registering the watches began a glide, it is cut short here: the sprite takes its target
    // size at once and the steps are switched off again.
    mySprite_->setSize(target_);
    setEnabled(false);
}
void FillableSpriteBinder::monitorProperties() {
    SpriteBinder::monitorProperties();
    if (canChangeFillHorizontal_)
        watch<float>(ExtendedBinderProperty::spriteFillHorizontal, [this](float part) { fill({part, 1}); });
    if (canChangeFillVertical_)
        watch<float>(ExtendedBinderProperty::spriteFillVertical, [this](float part) { fill({1, part}); });
}
void FillableSpriteBinder::fill(Vector2 part) {
    // Computed from the size at creation and not from the present one, so parts don't pile up: a
    // width of 10 with part 0.5 gives 5, however often it arrives.
    target_ = defaultSize_ * part;
    left_ = glide_;
    // A glide needs frames, so an inactive object gets its size at once, as it does without a
    // glide time.
    if (glide_ <= 0 || !object().active()) return mySprite_->setSize(target_);
    setEnabled(true);
}
void FillableSpriteBinder::onFrame(float delta) {
    // Taking delta out of the time that is left gives an even pace. From 0 to 8 in 1 second with
    // steps of 0.25, the parts are 1/4, 1/3, 1/2 and 1, and the sizes 2, 4, 6 and 8. The last part
    // is exactly 1, which also avoids dividing by zero.
    const float part = left_ > delta ? delta / left_ : 1;
    mySprite_->setSize(lerp(mySprite_->size(), target_, part));
    left_ -= delta;
    if (part >= 1) setEnabled(false);
}

void FlippableSpriteBinder::monitorProperties() {
    SpriteBinder::monitorProperties();
    // setFlip takes both axes together, so each watch passes on the present state of the other
    // axis to keep it.
    if (canFlipX_)
        watch<bool>(ExtendedBinderProperty::spriteFlipX,
                    [this](bool flip) { mySprite_->setFlip(flip, mySprite_->flipY()); });
    if (canFlipY_)
        watch<bool>(ExtendedBinderProperty::spriteFlipY,
                    [this](bool flip) { mySprite_->setFlip(mySprite_->flipX(), flip); });
}

void WorldSpaceScaleBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    const auto scale = [this](const char* key, float Vector3::*axis) {
        watch<float>(key, [this, axis](float factor) {
            // The other axes keep their present scale; just the chosen one is replaced by its
            // default times the factor.
            Vector3 now = object().localScale();
            now.*axis = defaultScale_.*axis * factor;
            object().setLocalScale(now);
        });
    };
    if (canChangeScaleHorizontal_) scale(ExtendedBinderProperty::scaleHorizontal, &Vector3::x);
    if (canChangeScaleVertical_) scale(ExtendedBinderProperty::scaleVertical, &Vector3::y);
}

void WorldSpaceButtonBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeInteractable_ && myCollider_)
        watch<bool>(BinderProperty::interactableProperty, [this](bool on) { changeInteractable(on); });
}
void WorldSpaceButtonBinder::onClick(engine::PointerEvent& event) {
    // A disabled collider is how changeInteractable(false) blocks clicks.
    if (!myCollider_ || !myCollider_->enabled()) return;
    if (event.button == 1) callBack(BinderProperty::rightClickCBProperty);
    // A right click ends here, after its callback and without a sound.
    if (event.button != 0) return;
    WidgetAudioManager::playOneShot(onSubmitSoundEvent_);
    // With useDoubleClick_ set, a click count of exactly 2 picks the double click; 1 or 3 still
    // counts as a left click.
    callBack(useDoubleClick_ && event.clicks == 2 ? BinderProperty::doubleClickCBProperty
                                                  : BinderProperty::leftClickCBProperty);
}
void WorldSpaceButtonBinder::changeInteractable(bool interactable) {
    if (!myCollider_)
        return engine::Log::error("Box Collider 2D is Null at SceneObject: " + object().name(), &object());
    myCollider_->setEnabled(interactable);
}
void WorldSpaceButtonInteractableBinder::changeInteractable(bool interactable) {
    WorldSpaceButtonBinder::changeInteractable(interactable);
    if (enableState_) enableState_->setActive(interactable);
    if (disableState_) disableState_->setActive(!interactable);
}

void WorldSpaceListBinder::initializeSeq() {
    WidgetListBinder::initializeSeq();
    arrange();
}
void WorldSpaceListBinder::handleAdded(int index, const Ref<PropertySource>& row) {
    // The base goes first, because arrange places the rows by their index in the updated
    // subUIscope_.
    WidgetListBinder::handleAdded(index, row);
    arrange();
}
void WorldSpaceListBinder::handleRemove(int index, const Ref<PropertySource>& old) {
    WidgetListBinder::handleRemove(index, old);
    arrange();
}
void WorldSpaceListBinder::arrange() {
    // Row 0 sits at the origin and row i at i steps: with a spacing of (0, -2, 0), row 2 lies at y
    // = -4.
    for (std::size_t i = 0; i < subUIscope_.size(); ++i)
        subUIscope_[i].second->object().setLocalPosition(Vector3{spacingX_, spacingY_, spacingZ_} *
                                                         static_cast<float>(i));
}

}  // namespace TorqStage::UI
