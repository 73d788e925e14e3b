#include "game/shell/character_ui_spine.h"

#include "host/assets/asset_manager.h"

namespace Kelmar::inline Hoardkeep {

void CharacterUISpineController::onCreated() {
    figure_ = object().getInChildren<engine::Figure>(true);
    initialScale_ = object().localScale();
    initialSkin_ = figure_->skin();
    completed_ = figure_->completed.register_([this](const engine::Figure::Track& track) {
        const auto tell = onAnimationComplete;  // which may recycle this model
        if (tell) tell(track.name);
    });
}

void CharacterUISpineController::start() { object().setActive(true); }

void CharacterUISpineController::startWithAnimation(const std::string& name) {
    start();
    playAnimation(name, true);
}

void CharacterUISpineController::recycle() {
    onAnimationComplete = {};
    PoolableComponent::recycle();
}

void CharacterUISpineController::clear() {
    figure_->clear();
    figure_->setSkin(initialSkin_);
    figure_->setColour({});
}

void CharacterUISpinePool::request(const std::string& modelName, Procedure<> whenReady) {
    if (isAssetLoaded(modelName)) return whenReady();
    TorqStage::AssetManager::instance()
        ->requireAssetAsync<engine::SceneObject>("UIModels/" + modelName)
        ->onSuccess([this, modelName, whenReady](const Ref<engine::SceneObject>& model) {
            initialize(modelName, model, 1);
            whenReady();
        });
}

}  // namespace Kelmar::inline Hoardkeep
