#pragma once

#include "game/shell/question.h"
#include "rules/account/cloud_saves.h"
#include "rules/tower/statistic_controller.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// What one save holds, in a few lines.
class PlayerProgressElement : public UIElement {
public:
    void setData(const StatisticDisplay& display);

private:
    struct Currency : UIElement {
        Property<std::string> soft1Amount{*this, "soft1Amount"};
    };
    Property<std::string> timestamp_{*this, "timestamp"}, dragon_{*this, "dragon"}, floorLv_{*this, "floorLv"},
        soft0Amount_{*this, "soft0Amount"};
    Part<Currency> soft1_{*this, "soft1Currency"};
};

// There is a save in the cloud and another one on the device: the player picks one and confirms, or leaves everything
// as it is.
class ConfirmOverwriteSavePopupUIPanel final : public AnimatedPopupPanel<ConfirmOverwriteSavePopupUIPanel> {
public:
    ConfirmOverwriteSavePopupUIPanel();
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay& cloudRecord,
                                                  const StatisticDisplay& localRecord);
    void cleanUp() override { question_.answer(ConfirmOverwriteResponse::Cancel); }

private:
    using SaveButton = StateButtonElement<ActiveInactiveState>;
    void select(ConfirmOverwriteResponse save);
    void answer(ConfirmOverwriteResponse response);
    void cancel();

    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<SaveButton> confirmButton_{*this, "confirmButton"}, cloudSaveButton_{*this, "cloudSaveButton"},
        localSaveButton_{*this, "localSaveButton"};
    Part<PlayerProgressElement> cloud_{cloudSaveButton_, "data"}, local_{localSaveButton_, "data"};
    ConfirmOverwriteResponse selectedSave_ = ConfirmOverwriteResponse::Cancel;
    Question<ConfirmOverwriteResponse> question_;
};

}  // namespace Kelmar::inline Hoardkeep
