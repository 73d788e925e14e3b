#pragma once

#include "game/shell/question.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Asks for a text, such as the player's name.
class InputTextPopupUIPanel final : public PopupPanel<InputTextPopupUIPanel> {
public:
    static constexpr std::size_t minLength = 5;

    InputTextPopupUIPanel();
    // `title` and `description` are in the player's language already. Lengths count 16-bit units, without the blanks
    // around the text. Whoever closes the popup makes it fail.
    Ref<Future<std::string>> inquire(int maxLength, const std::string& title, const std::string& description,
                                     bool canCancel);
    void hidePanel() override;
    void cleanUp() override { question_.answer(closed()); }

    Part<ButtonElement> confirmButton{*this, "confirm"}, cancelButton{*this, "cancel"};
    Part<ValueInputElement> nameInputField{*this, "InputField"};

private:
    static Exception closed() { return Error("Force Clean Up"); }
    void confirm();

    Property<std::string> title_{*this, "title"}, description_{*this, "description"};
    Question<std::string> question_;
    std::size_t inputLength_ = 0;
};

}  // namespace Kelmar::inline Hoardkeep
