/*
 * Turns the bank's level and the skill's factors into the carriers' speed, load, loading pace and
 * number. A change of the bank record, of the adjusted level data or of a factor ends in
 * updateStats(), which derives all of it anew. mapID_ marks whether a world is shown, and clear()
 * empties it last.
 */
#include "game/tower/delivery_controller.h"

#include "game/tower/bank_ui_panel.h"

namespace Kelmar::inline Hoardkeep {

void DeliveryController::initialize(const std::string& mapID) {
    mapID_ = mapID;
    modifier_ = {};
    updateStats();
    registrations_ +=
        Observable::monitor(*UserProfileController::instance()->bankRecordMap, mapID, [this] { updateStats(); });
    registrations_ += AdjustedBankLevelInfo::onRecalculateInfo().register_([this] { updateStats(); });
}

void DeliveryController::clear() {
    // Unregistering comes first, since updateStats() looks up the record of mapID_ and must not be
    // called once that is empty.
    registrations_.unregister();
    if (!mapID_.empty()) recycleTransporters();
    mapID_.clear();
}

// Without a world the factor is only stored, and initialize() resets it to 1, so it has to be set
// after initialize().
void DeliveryController::modify(float DeliveryModifier::*factor, float value) {
    modifier_.*factor = value;
    if (!mapID_.empty()) updateStats();
}

void DeliveryController::updateStats() {
    const int level = UserProfileController::instance()->bankRecordMap->at(mapID_)->level;
    const auto info = AdjustedBankLevelInfo::get(mapID_, level);
    movingSpeed_ = info->walkingSpeed * modifier_.transporterMovingSpeedMultipler;
    maxLoad_ = static_cast<BigInt>(info->loadPerTransporter * modifier_.transporterMaxLoadMultipler);
    loadingSpeed_ = info->loadingSpeed * modifier_.transporterLoadingSpeedMultipler;
    bagLook_ = BankUIPanel::lookOf(level);
    setTransporterCount(info->transporter);
    for (const auto& transporter : transporters_) transporter->updateLook();
}

// New carriers share the way evenly, those who are there walk on.
void DeliveryController::setTransporterCount(int count) {
    const auto missing = [&] { return count - static_cast<int>(transporters_.size()); };
    if (missing() < 0) recycleTransporters();  // all of them: only together can they give back what they carry
    while (missing() > 0) {
        const int index = static_cast<int>(transporters_.size());
        const auto transporter = TransporterControllerPool::instance()->getControllerInstance("Transporter");
        transporters_.push_back(transporter);
        transporter->object().setParent(&object(), false);
        transporter->object().setActive(true);
        // The last argument is the share of the way: of four carriers, index 0 to 3, they get 0,
        // 0.25, 0.5 and 0.75.
        transporter->initialize(*this, index, static_cast<float>(index) / static_cast<float>(count));
    }
}

void DeliveryController::recycleTransporters() {
    for (const auto& transporter : std::exchange(transporters_, {})) transporter->recycle();
    UserProfileController::instance()->returnTransportedMoney(mapID_);
}

}  // namespace Kelmar::inline Hoardkeep
