#pragma once

#include "core/process_wide.h"
#include "core/scheduling/scheduler.h"
#include "online/saved_games.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A second way to the cloud: one save at the gaming platform of whoever is signed in there. It stores bytes and knows
// nothing of what is in them. The game's own way is `PlayFabController`.
class CloudSaveService final : public Object {
public:
    static constexpr char filename[] = "Hoardkeep";
    static constexpr float TIMEOUT = 10;  // seconds for signing in

    static const Ref<CloudSaveService>& instance() { return singleton<CloudSaveService>(); }

    Ref<Future<bool>> login();  // false when somebody is signed in already
    Ref<Future<std::string>> loadSavedGameFromCloud();
    Ref<Future<bool>> saveGameToCloud(const std::string& saveData);  // false when nobody is signed in
    bool signout();

private:
    using SavedGame = ISavedGames::SavedGame;
    bool isSignedIn() const;
    Ref<Future<SavedGame>> openSavedGame();

    Ref<Future<bool>> login_, save_;
    Ref<Future<SavedGame>> open_;
    Ref<Future<std::string>> load_;
};

}  // namespace Kelmar::inline Hoardkeep
