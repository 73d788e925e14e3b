#include "game/shell/input_text_popup_ui_panel.h"

#include "game/shell/confirmation_popup_ui_panel.h"

namespace Kelmar::inline Hoardkeep {
namespace {

bool isBlank(char16_t unit) {
    return (unit >= 0x09 && unit <= 0x0D) || unit == ' ' || unit == 0x85 || unit == 0xA0 || unit == 0x1680 ||
           (unit >= 0x2000 && unit <= 0x200A) || unit == 0x2028 || unit == 0x2029 || unit == 0x202F || unit == 0x205F ||
           unit == 0x3000;
}

std::u16string withoutBlanksAround(std::u16string text) {
    while (!text.empty() && isBlank(text.back())) text.pop_back();
    text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), isBlank));
    return text;
}

}  // namespace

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
    });
}

void InputTextPopupUIPanel::confirm() {
    const std::u16string text = withoutBlanksAround(toUnits(nameInputField.currentValue()));
    if (text.size() < minLength || text.size() > inputLength_) {
        ConfirmationPopupUIPanel::instance()->inquire("Message_ErrorInvlidInputLength", "OK", ConfirmationType::Error);
        return;
    }
    hidePanel();
    question_.answer(fromUnits(text));
}

void InputTextPopupUIPanel::hidePanel() {
    PopupPanelElement::hidePanel();
    nameInputField.setValue("");
    description_ = "";
}

}  // namespace Kelmar::inline Hoardkeep
