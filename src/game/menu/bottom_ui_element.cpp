#include "game/menu/bottom_ui_element.h"

namespace Kelmar::inline Hoardkeep {

BottomUIElement::BottomUIElement() {
    watch_.setEnabled(false);  // there are no advertisements yet
}

}  // namespace Kelmar::inline Hoardkeep
