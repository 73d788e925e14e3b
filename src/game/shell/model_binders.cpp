/*
 * Connects properties of a screen's model to animated figures. UISpineModelBinder and
 * StaticUISpine borrow figures from CharacterUISpinePool and give them back by recycling; the
 * other binders work on figures that already lie in the template. Loads finish later, so their
 * callbacks check that the binder still lives and still wants the result. UISpineModelBinder also
 * keeps an animation that was asked for before its figure came.
 */
#include "game/shell/model_binders.h"

#include "host/assets/asset_manager.h"

namespace Kelmar::inline Hoardkeep {

void UISpineModelBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(ExtendedBinderProperty::spineModelName, [this](const std::string& name) {
        // Noted before the request, so a late arrival can be told: if "a" is followed by "b", the
        // callback for "a" finds another name and does nothing. An empty name cancels a pending
        // one in the same way.
        wantedModelName_ = name;
        if (name.empty()) return showModel(name);
        CharacterUISpinePool::instance()->request(name, [self = engine::Link(this), name] {
            if (self && self->wantedModelName_ == name) self->showModel(name);
        });
    });
    watch<std::string>(BinderProperty::animationStateProperty,
                       [this](const std::string& name) { playAnimation(name, true); });
    watch<std::string>(ExtendedBinderProperty::setUnloopAnimationState,
                       [this](const std::string& name) { playAnimation(name, false); });
    watch<std::string>(ExtendedBinderProperty::spineSkinName, [this](const std::string& skin) {
        // dress reads the skin from the scope itself; the value here only tells whether there is
        // one.
        if (!skin.empty()) dress();
    });
}

void UISpineModelBinder::onDestroyed() {
    if (currentModel_) currentModel_->recycle();
    WidgetBinder::onDestroyed();
}

void UISpineModelBinder::showModel(const std::string& name) {
    // The same character stays in place and gets only its skin and any waiting animation.
    if (name == currentModelName_ && currentModel_) {
        dress();
        return playCached();
    }
    // The old figure goes back to the pool before another is taken, and an empty name ends with no
    // figure at all.
    if (const auto old = std::exchange(currentModel_, {})) old->recycle();
    currentModelName_ = name;
    if (name.empty()) return;
    currentModel_ = CharacterUISpinePool::instance()->getControllerInstance(name);
    currentModel_->onAnimationComplete = [this](const std::string& animation) {
        callBack(BinderProperty::animationEndCallbackProperty, {animation});
    };
    engine::SceneObject& model = currentModel_->object();
    model.setParent(&object(), false);
    // A pooled figure may have stood elsewhere before, so position, rotation, scale and colour are
    // set anew.
    model.setLocalPosition({});
    model.setLocalRotation({});
    currentModel_->resetScale();
    currentModel_->setColour(colour_);
    dress();
    playCached();
}

// In what the present character wears: a row may show another one than before.
void UISpineModelBinder::dress() {
    const Value skin = myScope_->getProperty(ExtendedBinderProperty::spineSkinName);
    if (currentModel_) currentModel_->setSkin(skin.empty() ? "" : skin.get<std::string>());
}

void UISpineModelBinder::playAnimation(const std::string& name, bool loop) {
    // Kept even without a figure: showModel plays it once the figure is there. Only the latest
    // request survives.
    cacheAnimation_ = name;
    cacheLoop_ = loop;
    if (currentModel_) playCached();
}

void UISpineModelBinder::playCached() {
    // Taking the name out empties the cache, so showing the same character again does not restart
    // an animation that was already played.
    if (const std::string animation = std::exchange(cacheAnimation_, ""); !animation.empty())
        currentModel_->playAnimation(animation, cacheLoop_);
}

void StaticUISpine::onEnabled() {
    // Withdraws the release that onDisabled has planned: switched off and on within a frame, the
    // object keeps its figure.
    cancelRelease_.dispatch();
    if (spineID_.empty() || currentModel_) return;
    CharacterUISpinePool::instance()->request(spineID_, [self = engine::Link(this)] {
        // The object may have been hidden while the figure loaded, or an earlier request may have
        // brought one already; a second would displace the first without recycling it.
        if (self && self->object().active() && !self->currentModel_) self->show();
    });
}

void StaticUISpine::show() {
    currentModel_ = CharacterUISpinePool::instance()->getControllerInstance(spineID_);
    engine::SceneObject& model = currentModel_->object();
    model.setParent(&object(), true);
    model.setLocalPosition({});
    // A negative width mirrors the figure.
    model.setLocalScale({flipX_ ? -1.0f : 1.0f, 1, 1});
    if (!spineSkin_.empty()) currentModel_->setSkin(spineSkin_);
    animation_.empty() ? currentModel_->start() : currentModel_->startWithAnimation(animation_);
}

void StaticUISpine::onDisabled() {
    // Put off to the next frame, so that a quick return can still cancel it.
    cancelRelease_ = NextFrame::execute([this] { release(); });
}

void StaticUISpine::onDestroyed() {
    // The planned call holds this object, so it is cancelled, and the figure is released at once
    // instead.
    cancelRelease_.dispatch();
    release();
}

void StaticUISpine::release() {
    // The member is emptied first, so a second release finds nothing. A figure that is back in the
    // pool already is not recycled again.
    const auto model = std::exchange(currentModel_, {});
    if (model && !model->inPool()) model->recycle();
}

void WidgetSpineTriggerBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    // A change of the property is the signal; its value is not read.
    monitorProperty(ExtendedBinderProperty::hideUISpine, [this](const Value&) {
        for (const auto& model : object().getAllInChildren<StaticUISpine>()) model->release();
    });
}

void WidgetSkeletonGraphicBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    const auto figure = object().get<engine::Figure>();
    watch<float>(ExtendedBinderProperty::timeScale, [figure](float speed) { figure->setSpeed(speed); });
    watch<std::string>(ExtendedBinderProperty::skeletonAnimation, [this, figure](const std::string& name) {
        // The same name again does not restart the animation.
        if (std::exchange(currentAnimation_, name) != name) figure->play(0, name, true);
    });
}

void SpineSkeletonModelBinder::onCreated() {
    model_ = object().getInChildren<engine::Figure>(true);
    if (!model_) return;
    // The model hears of the end of an animation through its callback, with the track's name.
    completed_ = model_->completed.register_([this](const engine::Figure::Track& track) {
        callBack(BinderProperty::animationEndCallbackProperty, {track.name});
    });
}

void SpineSkeletonModelBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(ExtendedBinderProperty::spineModelName, [this](const std::string& path) {
        modelPath_ = path;
        TorqStage::AssetManager::instance()->requireAssetAsync<engine::FigureFile>(path)->onSuccess(
            [self = engine::Link(this), path](const Ref<engine::FigureFile>& file) {
                // Of two quick changes of path, only the file of the latest is put on, whichever
                // arrives last.
                if (self && self->modelPath_ == path) self->model_->setFile(file);
            });
    });
    const auto play = [this](const char* key, bool loop) {
        watch<std::string>(key, [this, loop](const std::string& name) {
            // Both properties play on track 0. Nothing is cached here: without a figure the name
            // is dropped.
            if (model_) model_->play(0, name, loop);
        });
    };
    play(BinderProperty::animationStateProperty, true);
    play(ExtendedBinderProperty::setUnloopAnimationState, false);
}

}  // namespace Kelmar::inline Hoardkeep
