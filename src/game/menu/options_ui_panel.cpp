#include "game/menu/options_ui_panel.h"

#include "core/scheduling/scheduler.h"
#include "engine/device.h"
#include "engine/preferences.h"
#include "game/account/redeem_coupon_popup_ui_panel.h"
#include "game/menu/language_popup_ui_panel.h"
#include "game/menu/statistics_popup_ui_panel.h"
#include "game/shell/audio_controller.h"
#include "game/shell/help_popup_ui_panel.h"
#include "online/notifications.h"
#include "online/store_manager.h"
#include "rules/account/account_actions.h"
#include "rules/account/play_fab_controller.h"
#include "rules/account/redeem_package_controller.h"
#include "rules/save/auto_save_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/options_controller.h"
#include "rules/texts/sprite_resolver.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Options = OptionsController;

Options& options() { return *Options::instance(); }

void toggle(const char* key) { options().setPreference(key, !options().getPreferenceBool(key)); }

}  // namespace

PlatformButton::PlatformButton(UserPlatform platform, bool linked) {
    setCurrentState(activeIf(linked));
    icon_.setSpriteName(SpriteResolver::getPlatformSpriteName(platform));
    const auto showName = [this, platform] {
        text_ = LocalizationInfoManager::instance()->getString("OptionUI_Platform_" + toText(platform));
    };
    showName();
    localizationReg_ = LocalizationController::instance()->OnLanguageChanged.register_(showName);
    if (!linked) setLeftClick([platform] { AccountActions::linkPlatform(platform); });
}

LinkButton::LinkButton(const std::string& setting) {
    const std::string address = engine::Settings::get(setting);
    setEnabled(!address.empty());
    setLeftClick([address] { engine::Device::openUrl(address); });
}

OptionsUIPanel::OptionsUIPanel() {
    cancelButton_.setLeftClick([] { OptionsState::instance()->physicalBackButton(); });
    setUpSound();
    setUpGame();
    setUpAccount();
    for (const auto& [key, value] : *options().preferences()) onUpdatedPlayerPrefs(key, value);
    onPreferenceChangeReg_ = options().preferences()->onUpdated().register_(
        [this](const std::string& key, const std::string& value, const std::string&) {
            onUpdatedPlayerPrefs(key, value);
        });
    tipsButton_.setLeftClick([] { HelpPopupUIPanel::instance()->showPanel(); });
    statisticsButton_.setLeftClick([] { StatisticsPopupUIPanel::instance()->showPanel(); });
    redeemCodeButton_.setEnabled(!ServiceEndpoint::getEndpoint(GameRun::instance()->serviceMode).empty());
    redeemCodeButton_.setLeftClick([] { RedeemCouponPopupUIPanel::instance()->showPanel(); });
    rateUsButton_.setEnabled(!engine::Settings::get(TorqStoreManager::STORE_ADDRESS).empty());
    rateUsButton_.setLeftClick([] { TorqStoreManager::instance()->openStoreReviewURL(); });
}

void OptionsUIPanel::setUpSound() {
    const auto follow = [](SliderElement& slider, const char* key) {
        slider.setMinMax(0, 1);
        slider.setSliderValue(options().getPreferenceFloat(key));
        return slider.onSliderChanged.register_([key](float volume) { options().setPreference(key, volume); });
    };
    soundReg_ = follow(soundSlider_, Options::OPTION_SOUND_VOLUME);
    musicReg_ = follow(musicSlider_, Options::OPTION_MUSIC_VOLUME);
    bgmSelectButton_.setLeftClick(
        [] { options().setPreference(Options::OPTION_BGM, BGMController::instance()->goToNextBGM()); });
}

void OptionsUIPanel::setUpGame() {
    languagesButton_.setLeftClick([] { LanguagePopupUIPanel::instance()->showPanel(); });
    const auto showLanguage = [this] {
        language_ = LocalizationHelper::toLocalizedString(LocalizationInfoManager::systemLanguage());
    };
    showLanguage();
    onLanguageChangeReg_ = LocalizationController::instance()->OnLanguageChanged.register_(showLanguage);
    notificationsButton_.setLeftClick([this] { onNotificationsPressed(); });
    roundUpLevelButton_.setLeftClick([] { toggle(Options::OPTION_ROUNDUP_LEVELING); });
    unitDisplayButton_.setLeftClick([] {
        toggle(Options::OPTION_SCIENTIFIC_NUMBER);
        AutoSaveController::instance()->saveAndRestart();
    });
    powersaveButton_.setLeftClick([] {
        const int minutes = options().getPreferenceInt(Options::OPTION_POWERSAVE) + 5;
        options().setPreference(Options::OPTION_POWERSAVE, minutes < 11 ? minutes : 0);
    });
}

void OptionsUIPanel::setUpAccount() {
    const auto& platforms = PlatformController::instance()->linkedPlatform;
    platformList_.setSequence(Observable::map(platforms->pairs(), [](const Pair<UserPlatform, bool>& platform) {
        return make<PlatformButton>(platform.a, platform.b);
    }));
    loadFromCloudButton_.setCurrentState(ActiveInactiveState::active);
    loadFromCloudButton_.setLeftClick([] { AccountActions::loadFromCloud(); });
    saveToCloudButton_.setCurrentState(ActiveInactiveState::active);
    saveToCloudButton_.setLeftClick([] { AccountActions::saveToCloud(); });
    onStatisticChangeReg_ = PlayFabController::instance()->onLoginEvent.register_(
        [this](const TorqLoginResult& login) { userId_ = login.accountID; });
}

void OptionsUIPanel::onUpdatedPlayerPrefs(const std::string& key, const std::string& value) {
    if (key == Options::OPTION_BGM) bgmSelectButton_.setCurrentState(options().getPreferenceInt(key));
    if (key == Options::OPTION_NOTIFICATION)
        notificationsButton_.setCurrentState(activeIf(options().getPreferenceBool(key)));
    if (key == Options::OPTION_ROUNDUP_LEVELING)
        roundUpLevelButton_.setCurrentState(activeIf(options().getPreferenceBool(key)));
    if (key == Options::OPTION_SCIENTIFIC_NUMBER)
        unitDisplayButton_.setCurrentState(activeIf(!options().getPreferenceBool(key)));
    if (key == Options::OPTION_POWERSAVE) {
        powersaveButton_.setCurrentState(activeIf(options().getPreferenceInt(key) > 0));
        powersaveMinutes_ = value;
    }
}

// Whoever wants reminders may have to allow them on the device, too.
void OptionsUIPanel::onNotificationsPressed() {
    const auto store = [](bool allowed) { options().setPreference(Options::OPTION_NOTIFICATION, allowed); };
    if (notificationsButton_.currentState() == ActiveInactiveState::active) return store(false);
    TorqNotificationManager::instance()->requestPermission()->onSuccess(store);
}

void OptionsUIPanel::showPanel() {
    AnimatedUIPanelElement::showPanel();
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.05f, [this] { scrollRect_.scrollToTop(); });
}

void OptionsState::onExit(HoardkeepState nextState) {
    UIController::instance()->forceCleanUpPopups();
    UIPanelGameState::onExit(nextState);
}

}  // namespace Kelmar::inline Hoardkeep
