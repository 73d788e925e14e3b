#pragma once

#include "game/shell/question.h"
#include "rules/flow/shell_service.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Tells the player something, or asks for a yes or no; an advertisement may be a third way out.
class ConfirmationPopupUIPanel final : public AnimatedPopupPanel<ConfirmationPopupUIPanel> {
public:
    using Answer = Ref<Future<ConfirmationResponse>>;

    ConfirmationPopupUIPanel();
    // `confirmKey` is the end of the button's text key: "OK", "Yes" or "GO".
    Answer inquire(const std::string& messageKey, const std::string& confirmKey, ConfirmationType type,
                   bool watchEnable = false);
    Answer inquireCustomMessage(const std::string& message, const std::string& confirmKey, ConfirmationType type,
                                bool watchEnable = false);
    // What is meant for the player is shown, anything else is logged and goes by a general text.
    Answer inquireException(const Exception& error, const std::string& confirmKey = "OK");
    void cleanUp() override { question_.answer(ConfirmationResponse::Cancel); }

    Part<ButtonElement> confirmButton{*this, "confirmButton"}, cancelButton{*this, "cancelButton"},
        watchButton{*this, "watchButton"};

private:
    void answer(ConfirmationResponse response);
    Ref<Future<bool>> watch();

    StateControl<ConfirmationType> confirmationType_;
    Property<std::string> message_{*this, "message"}, title_{*this, "title"}, confirm_{confirmButton, "confirm"};
    Question<ConfirmationResponse> question_;
};

}  // namespace Kelmar::inline Hoardkeep
