#pragma once

#include "core/process_wide.h"
#include "events/smart_event.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Decides when the game is saved: every 90 seconds, when the player leaves, and whenever a feature asks for it. The
// futures are those of `SaveLoadHandler`.
class AutoSaveController final : public Object {
public:
    static constexpr float AUTOSAVE_SECOND = 90;
    static constexpr float BATCHCLOUDSAVE_SECOND = 5;

    static const Ref<AutoSaveController>& instance() { return singleton<AutoSaveController>(); }

    // From now on the game is saved by itself.
    void init();
    // To wherever automatic saves go; the next of those is due in 90 seconds.
    Ref<Future<bool>> save(bool forceSave);
    Ref<Future<bool>> saveLocal();
    // What the player asks for by hand. `forceSave` doesn't wait for the next round of uploads.
    Ref<Future<bool>> saveLocalAndCloud(bool forceSave);
    // For a choice that every screen has to learn of. When the game can't be saved it goes on, and the choice takes
    // full effect at the next start.
    void saveAndRestart();
    // The program may be gone in a moment: returns when the game is on the disk.
    void pause();
    void resetTimer() { timer_ = AUTOSAVE_SECOND; }

    bool cloudsavePref = false;  // whether automatic saves go to the cloud, too

private:
    void onUpdate(float deltaTime);

    float timer_ = AUTOSAVE_SECOND, cloudTimer_ = BATCHCLOUDSAVE_SECOND;
    Ref<Registration> update_;
};

}  // namespace Kelmar::inline Hoardkeep
