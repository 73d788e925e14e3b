/*
 * Two countdowns run on the game's update event: one asks for an automatic save, the other has
 * `SaveLoadHandler` process waiting uploads. Each save ends in `requestSaveGame`, whose argument
 * says whether the cloud is included. `init` has to run first, since it registers the updates.
 */
#include "rules/save/auto_save_controller.h"

#include "rules/flow/dev_state_machine.h"
#include "rules/flow/game_run.h"
#include "rules/flow/shell_service.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_load_handler.h"

namespace Kelmar::inline Hoardkeep {

void AutoSaveController::init() {
    resetTimer();
    cloudsavePref = false;
    update_ = GameRun::instance()->onUpdate.register_([this](float deltaTime) { onUpdate(deltaTime); });
}

void AutoSaveController::onUpdate(float deltaTime) {
    timer_ -= deltaTime;
    // `save` sets the timer back to 90 itself, so this doesn't fire again in the next frame.
    if (timer_ <= 0) save(false);
    cloudTimer_ -= deltaTime;
    // A save that comes from the disk later than this frame doesn't wait for the next round.
    if (cloudTimer_ <= 0 && SaveLoadHandler::processCloudSaveRequest()) cloudTimer_ = BATCHCLOUDSAVE_SECOND;
}

Ref<Future<bool>> AutoSaveController::save(bool forceSave) {
    resetTimer();
    // In power saving the save stays local, even with `cloudsavePref` on.
    const bool someoneIsThere = DevStateMachine::instance()->currentState() != HoardkeepState::UI_PowerSaving;
    return cloudsavePref && someoneIsThere ? saveLocalAndCloud(forceSave) : saveLocal();
}

Ref<Future<bool>> AutoSaveController::saveLocal() { return SaveLoadHandler::requestSaveGame(false); }

Ref<Future<bool>> AutoSaveController::saveLocalAndCloud(bool forceSave) {
    // Makes the next `onUpdate` try the upload at once instead of up to 5 seconds later.
    if (forceSave) cloudTimer_ = 0;
    return SaveLoadHandler::requestSaveGame(true);
}

void AutoSaveController::saveAndRestart() {
    Service<IPopups>::get().showLoading("LoadingLabel_Saving");
    saveLocal()->onComplete([](const Validation<bool>& saved) {
        Service<IPopups>::get().hideLoading();
        // A result of false without an exception just closes the loading popup: no message and no
        // restart.
        if (saved.hasException())
            Service<IPopups>::get().inquireException(saved.exception());
        else if (saved.value())
            DevStateMachine::instance()->goToState(HoardkeepState::ResetUser);
    });
}

void AutoSaveController::pause() {
    saveLocal();
    // Comes after the request, so that the wait covers it.
    SaveLoadHandler::finishWriting();
}

}  // namespace Kelmar::inline Hoardkeep
