#pragma once

#include "game/flow/screen_button.h"
#include "game/flow/ui_panel_game_state.h"
#include "online/sign_in.h"
#include "ui/display_elements.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A platform to sign in with. One that belongs to the account has nothing more to do.
class PlatformButton final : public StateButtonElement<ActiveInactiveState> {
public:
    PlatformButton(UserPlatform platform, bool linked);

private:
    Part<SpriteElement> icon_{*this, ""};
    Property<std::string> text_{*this, "text"};
    Ref<Registration> localizationReg_;
};

// Opens an address that the settings hold under that name. Without one there is no button.
class LinkButton : public ButtonElement {
public:
    explicit LinkButton(const std::string& setting);
};

// What the player can choose on this device, the account with its save in the cloud, and the ways to tips, friends and
// to whoever makes the game.
class OptionsUIPanel final : public AnimatedPanel<OptionsUIPanel> {
public:
    OptionsUIPanel();
    void showPanel() override;

private:
    using Switch = StateButtonElement<ActiveInactiveState>;

    void setUpSound();
    void setUpGame();
    void setUpAccount();
    void onUpdatedPlayerPrefs(const std::string& key, const std::string& value);
    void onNotificationsPressed();

    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<ScrollRectElement> scrollRect_{*this, ""};

    Part<SliderElement> soundSlider_{*this, "sound"}, musicSlider_{*this, "music"};
    Part<StateButtonElement<int>> bgmSelectButton_{*this, "bgm"};

    Part<ButtonElement> languagesButton_{*this, "languages"};
    Property<std::string> language_{languagesButton_, "language"};
    Part<Switch> notificationsButton_{*this, "notifications"}, roundUpLevelButton_{*this, "round up leveling"},
        unitDisplayButton_{*this, "unit display"}, powersaveButton_{*this, "power save"};
    Property<std::string> powersaveMinutes_{powersaveButton_, "value"};

    Part<UISequence<PlatformButton>> platformList_{*this, "platformList"};
    Part<Switch> loadFromCloudButton_{*this, "loadFromCloudButton"}, saveToCloudButton_{*this, "saveToCloudButton"};
    Property<std::string> userId_{*this, "userId"};

    Part<ScreenButton> referralButton_{*this, "referral", HoardkeepState::UI_Referral};
    Part<LinkButton> facebookPageButton_{*this, "facebook page", "links.news"},
        instagramButton_{*this, "instagram", "links.pictures"}, discordButton_{*this, "discord", "links.chat"},
        feedbackButton_{*this, "feedback", "links.feedback"}, privacyButton_{*this, "privacy policy", "links.privacy"},
        termsButton_{*this, "terms and conditions", "links.terms"};
    Part<ButtonElement> rateUsButton_{*this, "rate us"}, redeemCodeButton_{*this, "redeem code"},
        tipsButton_{*this, "tips"}, statisticsButton_{*this, "statistics"};

    Ref<Registration> soundReg_, musicReg_, onPreferenceChangeReg_, onStatisticChangeReg_, onLanguageChangeReg_;
};

class OptionsState final : public SheetState<OptionsState, OptionsUIPanel, HoardkeepState::UI_Options> {
public:
    void onExit(HoardkeepState nextState) override;
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::Battle); }
};

}  // namespace Kelmar::inline Hoardkeep
