#include "game/items/portrait_popup_ui_panel.h"

#include "engine/time.h"
#include "game/items/gacha_ui_panel.h"
#include "game/shell/audio_controller.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/flow/shell_service.h"
#include "rules/items/gallery_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr double firstLook = 0.7;  // seconds

}  // namespace

void AwakenSelectionElement::setEnabled(bool masked) {
    SpriteElement::setEnabled(masked);
    button.setInteractable(!masked);
}

PortraitPopupUIPanel::PortraitPopupUIPanel() {
    touchPanel_.setLeftClick([this] { onTouchedSpine(); });
    backButton_.setLeftClick([this] { backButtonClicked(); });
    spineModel_.setAnimationEndCallBack([this](const std::string& animation) {
        if (animation == "Happy") spineModel_.playAnimation("Idle", true);
    });
}

void PortraitPopupUIPanel::showPortrait(const Ref<const BaseCharacterInfo>& info) {
    characterInfo_ = info;
    const auto& dragons = *DragonInfoManager::instance();
    const bool isDragon = dragons.containsKey(info->id);
    awakenMasks_.setEnabled(isDragon);
    if (isDragon) setStagesPreviewIcon(dragons.get(info->id)->dragonIndex);
    setDetails();
    if (!enabled()) showPanel();
}

void PortraitPopupUIPanel::introduce(const Ref<const BaseCharacterInfo>& newcomer) {
    introducedAt_ = engine::Time::now();
    showPortrait(newcomer);
    onTouchedSpine();
}

bool PortraitPopupUIPanel::hasJustCome() const { return engine::Time::now() - introducedAt_ < firstLook; }

void PortraitPopupUIPanel::setDetails() {
    rarity_.setCurrentState(static_cast<Rarity>(characterInfo_->rarity));
    awakenMasks_.setCurrentState(rarity_.currentState());
    awaken_.setCurrentState(characterInfo_->awaken);
    name_ = characterInfo_->displayName.localized();
    greetings_ = characterInfo_->greetingDisplay.localized();
    spineModel_.setModel(characterInfo_->uiModelName);
}

void PortraitPopupUIPanel::setStagesPreviewIcon(int dragonIndex) {
    const std::pair<Awaken, AwakenSelectionElement*> stages[] = {{Awaken::Awaken0, &awaken0_},
                                                                 {Awaken::Awaken1, &awaken1_}};
    for (const auto& [awaken, icon] : stages) {
        Ref<const DragonInfo> info;
        const bool exists = DragonInfoManager::instance()->tryGetValue(dragonIndex, awaken, info);
        icon->setSpriteName(exists ? info->iconName : "");
        icon->setEnabled(!exists || !GalleryController::instance()->collectionSet->contains(info->id));
        icon->button.setLeftClick([this, info] { showPortrait(info); });
    }
}

void PortraitPopupUIPanel::onTouchedSpine() {
    VOController::instance()->playGreeting("event:/Greetings/" + characterInfo_->greetingSound);
    spineModel_.playAnimation("Happy", false);
}

void PortraitPopupUIPanel::showPanel() {
    backButton_.setEnabled(!GachaUIPanel::instance()->isGacha());
    AnimatedPopupUIPanelElement::showPanel();
}

void PortraitPopupUIPanel::backButtonClicked() {
    if (hasJustCome()) return;
    VOController::instance()->stopGreeting();
    cleanUpAndHide();
    if (Service<IShellService>::get().tutorialActive())
        HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onPortraitSelected);
}

void PortraitPopupUIPanel::hidePanel() {
    spineModel_.clearModel();
    AnimatedPopupUIPanelElement::hidePanel();
}

void PortraitPopupUIPanel::cleanUp() {
    if (DevStateMachine::instance()->currentState() == HoardkeepState::UI_Gacha)
        GachaUIPanel::instance()->resetGachaAnimation();
    name_ = "";
    greetings_ = "";
    characterInfo_ = {};
}

}  // namespace Kelmar::inline Hoardkeep
