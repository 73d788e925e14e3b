#pragma once

#include "rules/tower/world_info.h"
#include "ui/display_elements.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A panel that lies over the world map. A tap beside it closes it.
class WorldMapSidePanel : public ButtonElement {
public:
    WorldMapSidePanel();
    virtual void showPanel() { setEnabled(true); }
    void hidePanel() { setEnabled(false); }
};

// What an open world has earned while the player was in another one.
class WorldCollectItemUI final : public StateControl<CurrencyType> {
public:
    explicit WorldCollectItemUI(const WorldRecord& world);
    const std::string& mapID() const { return mapID_; }
    void updateState(bool current);

private:
    std::string mapID_;
    Part<StateControl<ActiveInactiveState>> state_{*this, "state"};
    Property<std::string> value_{state_, "value"}, world_{*this, "world"};
    Part<SpriteElement> mapIcon_{*this, "mapIcon"};
};

// The earnings of all open worlds, to be had twice for an advertisement, and a boost for another one.
class WorldCollectPanel : public WorldMapSidePanel {
public:
    WorldCollectPanel();
    void showPanel() override;
    void updateWorldChange(const std::string& newMapID);

private:
    void updateCollectable();
    Ref<Future<bool>> onClickCollectButton();
    Ref<Future<bool>> onClickBoostButton();

    Part<ButtonElement> collectBtn_{*this, "collectBtn"};
    Part<ActiveButton> boostBtn_{*this, "boostBtn"};
    Part<UISequence<WorldCollectItemUI>> collectItemList_{*this, "list"};
    Ref<Registration> collectableReg_;
};

// How far the player has come with a tier's prestige. Hidden until the tier is open.
class WorldPrestigeItemUI final : public StateControl<Awaken> {
public:
    explicit WorldPrestigeItemUI(Awaken awaken);

private:
    Part<ActiveButton> prestigeBtn_{*this, "prestigeBtn"};
    Property<std::string> prestige_{*this, "prestige"};
    Property<int> level_{*this, "level"}, awaken_{*this, "Awaken"};
    Ref<Registration> onUnlockAwakenReg_;
};

class WorldPrestigePanel : public WorldMapSidePanel {
public:
    WorldPrestigePanel();
    void showPanel() override;

private:
    Part<UISequence<WorldPrestigeItemUI>> prestigeList_{*this, "prestigeList"};
};

}  // namespace Kelmar::inline Hoardkeep
