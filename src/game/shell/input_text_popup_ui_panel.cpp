/*
 * Asks for one line of text and answers through a future. inquire sets up the popup and shows it,
 * confirm checks the input and answers, and cancelling cleans up and hides.
 */
#include "game/shell/input_text_popup_ui_panel.h"

#include "core/parse.h"
#include "game/shell/confirmation_popup_ui_panel.h"

namespace Kelmar::inline Hoardkeep {

InputTextPopupUIPanel::InputTextPopupUIPanel() {
    confirmButton.setLeftClick([this] { confirm(); });
    cancelButton.setLeftClick([this] { cleanUpAndHide(); });
}

Ref<Future<std::string>> InputTextPopupUIPanel::inquire(int maxLength, const std::string& title,
                                                        const std::string& description, bool canCancel) {
    return question_.ask(closed(), [&] {
        inputLength_ = static_cast<std::size_t>(maxLength);
        title_ = title;
        description_ = description;
        cancelButton.setEnabled(canCancel);
        showPanel();
        nameInputField.selectElement();
    });
}

void InputTextPopupUIPanel::confirm() {
    const std::string text = withoutBlanksAround(nameInputField.currentValue());
    // Both limits are allowed: with a maxLength of 12, 5 to 12 units pass. "  abcd " has 4 without
    // its blanks and brings up the error, while the question stays open for another try.
    if (const std::size_t length = textLength(text); length < minLength || length > inputLength_) {
        ConfirmationPopupUIPanel::instance()->inquire("Message_ErrorInvlidInputLength", "OK", ConfirmationType::Error);
        return;
    }
    hidePanel();
    question_.answer(text);
}

void InputTextPopupUIPanel::hidePanel() {
    PopupPanelElement::hidePanel();
    // Emptied on hiding, so confirm has to copy the text before it hides the panel.
    nameInputField.setValue("");
    description_ = "";
}

}  // namespace Kelmar::inline Hoardkeep
