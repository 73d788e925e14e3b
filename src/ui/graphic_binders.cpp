#include "ui/graphic_binders.h"

#include <cmath>

#include "core/process_wide.h"
#include "engine/log.h"
#include "engine/time.h"

namespace TorqStage::UI {
namespace {

ProcessWide<Function<std::string, Ref<engine::Sprite>>> spriteLoader;
ProcessWide<Function<std::string, Ref<Future<Ref<engine::Texture>>>>> imageLoader;

}  // namespace

void SpriteLookup::setSpriteLoader(Function<std::string, Ref<engine::Sprite>> loader) {
    *spriteLoader = std::move(loader);
}

Ref<engine::Sprite> SpriteLookup::tryGetSprite(const std::string& name) const {
    if (*spriteLoader) return (*spriteLoader)(name);
    engine::Log::error("Sprite Loader not initialized!");
    return {};
}

Ref<engine::Sprite> SpriteLookup::spriteNamed(const std::string& name, engine::SceneObject& user) const {
    if (name.empty()) return {};
    auto sprite = tryGetSprite(name);
    if (!sprite) engine::Log::error("Sprite cannot be found: " + name, &user);
    return sprite;
}

void WidgetImageBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeSprite_) {
        watch<std::string>(BinderProperty::spriteNameProperty,
                           [this](const std::string& name) { myImage_->setSprite(spriteNamed(name, object())); });
        watch<Ref<engine::Sprite>>(BinderProperty::spriteProperty,
                                   [this](const Ref<engine::Sprite>& sprite) { myImage_->setSprite(sprite); });
    }
    if (canChangeColor_)
        watch<Colour>(BinderProperty::colorProperty, [this](Colour colour) { myImage_->setColour(colour); });
}

void WidgetRawImageBinder::setLoader(Function<std::string, Ref<Future<Ref<engine::Texture>>>> loader) {
    *imageLoader = std::move(loader);
}

void WidgetRawImageBinder::onCreated() {
    if (myRawImage_) return;
    myRawImage_ = object().get<engine::RawImage>();
    if (myRawImage_) changeTexture2D(myRawImage_->texture());
}

void WidgetRawImageBinder::onDestroyed() {
    loadPromise_.reset();
    WidgetBinder::onDestroyed();
}

void WidgetRawImageBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeTexture_)
        watch<std::string>(BinderProperty::texture2dProperty, [this](const std::string& name) { changeTexture(name); });
    if (canChangeColor_) watch<Colour>(BinderProperty::colorProperty, [this](Colour colour) { changeColor(colour); });
}

void WidgetRawImageBinder::replaceLoad() {
    if (const auto load = std::exchange(loadPromise_, {})) load->reject("Replaced");
}

void WidgetRawImageBinder::changeTexture(const std::string& name) {
    if (!name.empty() && name == lastTextureName_) return;
    replaceLoad();
    lastTextureName_ = name;
    if (name.empty() || !*imageLoader) return changeTexture2D({});
    const Promise<bool> promise;
    loadPromise_ = promise;
    const auto loading = (*imageLoader)(name);
    loading->onSuccess([self = engine::Link(this), promise](const Ref<engine::Texture>& texture) {
        if (promise.isCompleted()) return;
        if (self) {
            self->loadPromise_.reset();
            self->changeTexture2D(texture);
        }
        promise.resolve(true);
    });
    loading->onFailure([self = engine::Link(this), promise](const Exception& error) {
        if (promise.isCompleted()) return;
        if (self) {  // the next request for it tries again
            self->loadPromise_.reset();
            self->lastTextureName_.clear();
        }
        promise.reject(error);
    });
}

void WidgetRawImageBinder::changeTexture2D(const Ref<engine::Texture>& texture) {
    if (!myRawImage_) return engine::Log::error("Raw Image is Null at SceneObject: " + object().name(), &object());
    myRawImage_->setTexture(texture);
    if (setColors_) myRawImage_->setColour(texture ? activeColor_ : emptyColor_);
}

void WidgetRawImageBinder::changeColor(Colour colour) {
    if (!myRawImage_) return engine::Log::error("Raw Image is Null at SceneObject: " + object().name(), &object());
    myRawImage_->setColour(colour);
}

void WidgetMaterialBinder::onCreated() {
    WidgetRawImageBinder::onCreated();
    if (!myMaterial_ && myRawImage_) myMaterial_ = myRawImage_->material();
}

void WidgetMaterialBinder::monitorProperties() {
    WidgetRawImageBinder::monitorProperties();
    using Tiling = Pair<std::string, Vector2>;
    const auto place = [this](const char* key, Vector2 engine::Material::*part) {
        watch<Tiling>(key, [this, part](const Tiling& change) {
            if (myMaterial_ && myMaterial_->has(change.a)) (*myMaterial_).*part = change.b;
        });
    };
    if (canChangeTilingScale_) place(BinderProperty::textureTilingProperty, &engine::Material::tiling);
    if (canChangeTilingOffset_) place(BinderProperty::textureOffsetProperty, &engine::Material::offset);
    if (canChangeParameter_)
        watch<OrderedMap<std::string, Value>>(BinderProperty::materialParameterProperty,
                                              [this](const auto& parameters) { changeParameter(parameters); });
}

void WidgetMaterialBinder::changeParameter(const OrderedMap<std::string, Value>& parameters) {
    if (!myMaterial_) return engine::Log::error("There is no material to change", &object());
    for (const auto& [name, value] : parameters) {
        if (value.is<float>() || value.is<int>() || value.is<Colour>() || value.is<Vector3>())
            myMaterial_->set(name, value);
        else
            engine::Log::error("Unknown Parameter Type: " + value.kind(), &object());
    }
}

void WidgetImageFillBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<float>(BinderProperty::fillPercentProperty, [this](float part) { myImage_->setFill(part); });
}

void WidgetImageFillTweenedBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<Vector2>(BinderProperty::fillPercentProperty, [this](Vector2 fromTo) {
        myImage_->setFill(fromTo.x);
        target_ = fromTo.y;
    });
    watch<float>(BinderProperty::fillRateProperty, [this](float rate) { fillRate_ = rate; });
}
void WidgetImageFillTweenedBinder::onFrame(float delta) {
    if (target_ <= 0) return;
    if (myImage_->fill() >= target_) {
        target_ = 0;
        return;
    }
    const float grown = myImage_->fill() + fillRate_ * delta;
    myImage_->setFill(std::min(grown, target_));
    if (grown >= target_) callBack(BinderProperty::fillFinishCBProperty);
}

void WidgetCanvasGroupBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeInteractable_)
        watch<bool>(BinderProperty::interactableProperty, [this](bool on) {
            if (!myGroup_)
                return engine::Log::error("CanvasGroup is Null at SceneObject: " + object().name(), &object());
            myGroup_->setInteractable(on);
            myGroup_->setBlocksHits(on);
        });
    if (canChangeAlpha_)
        watch<float>(BinderProperty::alphaProperty, [this](float alpha) { myGroup_->setAlpha(alpha); });
}

void WidgetRectBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeLocalPosition_)
        watch<Vector2>(BinderProperty::xyPositionProperty, [this](Vector2 place) { myRectangle_->setAt(place); });
    if (canChangeWorldPosition_)
        watch<Vector3>(BinderProperty::worldPositionProperty,
                       [this](Vector3 place) { myRectangle_->object().setPosition(place); });
}

void WidgetCurveBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(BinderProperty::curveOutputNameProperty,
                       [this](const std::string& name) { outputName_ = name; });
    watch<float>(BinderProperty::curveInputProperty, [this](float input) { changeInput(input); });
}
void WidgetCurveBinder::changeInput(float input) {
    if (!curve_.empty() && myScope_ && !outputName_.empty())
        return myScope_->setProperty(outputName_, curve_.at(input));
    engine::Log::error("Something Wrong with CurveBinder. (curve != null ; " + toText(!curve_.empty()) +
                       ") (myScope != null ; " + toText(static_cast<bool>(myScope_)) +
                       ") (!string.IsNullOrEmpty (outputName) ; " + toText(!outputName_.empty()) + ")");
}

void WidgetAnimatorBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    if (canChangeState_)
        watch<std::string>(BinderProperty::animatorStateProperty,
                           [this](const std::string& name) { changeState(name); });
    if (canChangeParameter_)
        watch<Pair<std::string, Value>>(BinderProperty::animatorParameterProperty,
                                        [this](const Pair<std::string, Value>& parameter) {
                                            object().active() ? changeParameter(parameter.a, parameter.b)
                                                              : parameters_.set(parameter.a, parameter.b);
                                        });
    if (canChangeSpeed_)
        watch<float>(BinderProperty::animatorSpeedProperty, [this](float speed) { myAnimator_->setSpeed(speed); });
    if (canSetTrigger_)
        watch<std::string>(BinderProperty::animatorTriggerProperty, [this](const std::string& name) {
            managedState_.clear();
            myAnimator_->trigger(name);
        });
}
void WidgetAnimatorBinder::changeState(const std::string& name) {
    managedState_ = name;
    myAnimator_->play(name);
    lastState_ = myAnimator_->state();  // whose end counts, also when the same one was playing already
}
void WidgetAnimatorBinder::changeParameter(const std::string& name, const Value& value) {
    if (value.is<float>()) myAnimator_->set(name, value.get<float>());
    if (value.is<int>()) myAnimator_->set(name, static_cast<float>(value.get<int>()));
    if (value.is<bool>()) myAnimator_->set(name, value.get<bool>());
}
void WidgetAnimatorBinder::onEnabled() {
    for (const auto& [name, value] : std::exchange(parameters_, {})) changeParameter(name, value);
}
void WidgetAnimatorBinder::onFrame(float) {
    if (!callbackOnFinish_ || managedState_.empty()) return;
    const auto state = myAnimator_->state();
    const auto last = std::exchange(lastState_, state);
    if (state == last || !last.is(managedState_)) return;
    managedState_.clear();
    callBack(BinderProperty::animationEndCallbackProperty);
}

void WidgetTypeWriterBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(BinderProperty::textProperty, [this](const std::string& text) { show(text, false); });
    watch<std::string>(BinderProperty::typewriterInstantProperty,
                       [this](const std::string& text) { show(text, true); });
    if (canChangeSpeed_)
        watch<int>(BinderProperty::typewriterSpeedProperty, [this](int speed) { charsPerSecond_ = speed; });
    if (canChangeDuration_)
        watch<float>(BinderProperty::typewriterDurationProperty, [this](float seconds) {
            charsPerSecond_ =
                seconds > 0 ? static_cast<int>(std::ceil(static_cast<float>(fullText_.size()) / seconds)) : 0;
        });
}
void WidgetTypeWriterBinder::show(const std::string& text, bool whole) {
    fullText_ = toUnits(text);
    cursor_ = whole ? fullText_.size() : 0;
    nextCharTime_ = engine::Time::now();
    myText_->setText(whole ? text : "");
}
void WidgetTypeWriterBinder::onFrame(float) {
    const std::size_t before = cursor_;
    while (cursor_ < fullText_.size() && nextCharTime_ <= engine::Time::now()) {
        const char16_t unit = fullText_[cursor_++];
        if (unit >= 0xD800 && unit < 0xDC00) continue;  // the first half of a character
        const bool rests = unit == 0 || unit == '\n' || unit == '!' || unit == '.' || unit == '?';
        if (charsPerSecond_ > 0) nextCharTime_ += (rests ? 4.0 : 1.0) / charsPerSecond_;
    }
    if (cursor_ != before) myText_->setText(fromUnits(std::u16string_view(fullText_).substr(0, cursor_)));
}

}  // namespace TorqStage::UI
