#pragma once

#include "core/localized_exception.h"
#include "events/registration.h"
#include "ui/element_collections.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// One tip, in the player's language.
class HelpUI final : public UIElement {
public:
    explicit HelpUI(LocalizationKey key);

private:
    Property<std::string> content_{*this, "content"};
    Ref<Registration> onLocalizationReg_;
};

// The tips, subject by subject. Built from their table once, when it is there.
class HelpPopupUIPanel final : public AnimatedPopupPanel<HelpPopupUIPanel> {
public:
    HelpPopupUIPanel();

    Part<ButtonElement> cancelBtn{*this, "cancel"};

private:
    Part<UISequence<HelpUI>> gameplay_{*this, "list_gameplay"}, ui_{*this, "list_ui"}, options_{*this, "list_options"},
        shop_{*this, "list_shop"};
};

}  // namespace Kelmar::inline Hoardkeep
