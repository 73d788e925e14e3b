#pragma once

#include <map>

#include "core/process_wide.h"
#include "engine/log.h"
#include "events/smart_event.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Carries news of the player's doings, each under a name of its own, to whoever waits for them: the steps that lead a
// new player through the game.
class HoardkeepEventManager final : public Object {
public:
    static const Ref<HoardkeepEventManager>& instance() { return singleton<HoardkeepEventManager>(); }

    [[nodiscard]] Ref<Registration> registerEvent(const std::string& eventId, Procedure<> listener) {
        return events_[eventId].register_(std::move(listener));
    }
    // A listener that fails is logged: what the player has done stands.
    void triggerEvent(const std::string& eventId) {
        if (const auto event = events_.find(eventId); event != events_.end())
            engine::guarded(this, [&] { event->second.fire(); });
    }

private:
    std::map<std::string, SmartEvent<>> events_;
};

// The names of those news.
struct HoardkeepTutorialEventID {
    static constexpr char onTutorshipArrived[] = "Tutorial_onTutorshipArrived";
    static constexpr char onDialogOneClicked[] = "Tutorial_onDialogOneClicked";
    static constexpr char onDialogTwoClicked[] = "Tutorial_onDialogTwoClicked";
    static constexpr char onFloorUnlocked[] = "Tutorial_onFloorUnlocked";
    static constexpr char onGachaSelected[] = "Tutorial_onGachaSelected";
    static constexpr char onRollGachaTicketSelected[] = "Tutorial_onRollGachaTicketSelected";
    static constexpr char onGachaResultSelected[] = "Tutorial_onGachaResultSelected";
    static constexpr char onGachaToBattleMapResumed[] = "Tutorial_onGachaToBattleMapResumed";
    static constexpr char onTowerSelected[] = "Tutorial_onTowerSelected";
    static constexpr char onPortraitSelected[] = "Tutorial_onPortraitSelected";  // and left again
    static constexpr char onTowerSelectedToEquip[] = "Tutorial_onTowerSelectedToEquip";
    static constexpr char onUpgradeAvailable[] = "Tutorial_onUpgradAvailable";
    static constexpr char onTowerUpgradeClicked[] = "Tutorial_OnTowerUpgradeClicked";
    static constexpr char onEndTutorial[] = "Tutorial_onEndTutorial";
};

}  // namespace Kelmar::inline Hoardkeep
