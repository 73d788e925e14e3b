#pragma once

#include "core/process_wide.h"
#include "game/shell/question.h"
#include "online/ad_mediation.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// In place of an advertisement: the player says whether it was watched to its end.
class PlayedAdUIPanel final : public PopupPanel<PlayedAdUIPanel> {
public:
    PlayedAdUIPanel();
    Ref<Future<bool>> inquire();
    void cleanUp() override { question_.answer(false); }

private:
    void answer(bool watched);

    Part<ButtonElement> watchedButton_{*this, "watchedButton"}, closedButton_{*this, "closedButton"};
    Question<bool> question_;
};

// Stands in for the service that brings advertisements. In a window the player is asked how each one ends, without one
// all are watched; a script may say otherwise.
class PlayedAdvertisements final : public IAdMediation {
public:
    enum class Ending { asked, earned, declined, failed, none };  // `none`: there is nothing to show
    BOOST_DESCRIBE_NESTED_ENUM(Ending, asked, earned, declined, failed, none)

    static const Ref<PlayedAdvertisements>& instance() { return singleton<PlayedAdvertisements>(); }
    // From now on. `code` is that of a failure.
    void setEnding(Ending ending, int code = 0);
    void setReachable(bool reachable);  // the whole network

    void start(const std::string&, bool) override {}
    void onApplicationPause(bool) override {}
    bool rewardedVideoAvailable() const override;
    void showRewardedVideo(const std::string& placement) override;
    bool interstitialReady() const override { return rewardedVideoAvailable(); }
    void showInterstitial() override;
    bool offerwallAvailable() const override { return rewardedVideoAvailable(); }
    void showOfferwall() override;

private:
    static constexpr int OFFERWALL_CREDITS = 10;
    using Failed = SmartEvent<int, std::string>;
    Ending ending() const;
    void tellAvailable();
    // Such a service shows a film only so often a day at each place, and pays for an offer once. Here what no rule of
    // the game limits or earns has a name of its own, `daily`, and comes once a day.
    void play(const std::string& daily, Failed& failed, const Procedure<bool>& over);
    void ask(const Failed& kind, const Procedure<bool>& over);

    std::optional<Ending> chosen_;
    int failure_ = 0;
    const Failed* shown_ = nullptr;  // what the dialog on the screen stands for
};

}  // namespace Kelmar::inline Hoardkeep
