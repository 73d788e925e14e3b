#include "rules/save/save_steps.h"

#include "rules/flow/notify_controller.h"

namespace Kelmar::inline Hoardkeep {

void SaveSteps::saving(ProfileData& data) { NotifyController::instance()->saveNotifierDataToLocal(data); }

void SaveSteps::loading(const ProfileData& data) { NotifyController::instance()->loadNotifierDataFromLocal(data); }

void SaveSteps::afterLoading() {}

void SaveSteps::resetting() { NotifyController::instance()->resetNotifierData(); }

}  // namespace Kelmar::inline Hoardkeep
