#pragma once

#include "rules/flow/dev_state_machine.h"

// The way from an empty scene to a game that can show its screens. Each state goes on to the next when its work is
// done; one that fails stays, with the loading screen up.
namespace Kelmar::inline Hoardkeep {

// Puts up the interface's root and the loading screen.
class DevBootstrappingState final : public SingletonGameFlowState<DevBootstrappingState> {
    HoardkeepState gameState() const override { return HoardkeepState::Bootstrapping; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
};

// Loads all tables.
class DevInfoLoadState final : public SingletonGameFlowState<DevInfoLoadState> {
    HoardkeepState gameState() const override { return HoardkeepState::InfoLoad; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
};

// Learns which bundles of art there are, and opens the one that the game needs to play.
class DevVersionCheckState final : public SingletonGameFlowState<DevVersionCheckState> {
    HoardkeepState gameState() const override { return HoardkeepState::AssetBundleLoad; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void initManifest();
};

// Loads the atlases, then the panels.
class DevUILoadState final : public SingletonGameFlowState<DevUILoadState> {
    HoardkeepState gameState() const override { return HoardkeepState::UILoad; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;
};

// Sets the volumes; music follows the states from then on.
class DevFmodBankLoadState final : public SingletonGameFlowState<DevFmodBankLoadState> {
    HoardkeepState gameState() const override { return HoardkeepState::AudioBankLoad; }
    void onEnter(const Param& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
