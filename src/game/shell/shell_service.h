#pragma once

#include <string>

#include "host/service.h"

namespace Kelmar::inline Hoardkeep {

// Bars of the screen's frame; their bits combine.
enum class MenuUIType { None = 0, TopBar = 1, BottomBar = 2, LeftBar = 4, All = 7 };

// What screens ask of the frame around them.
class IShellService : public TorqEngine::Object {
public:
    virtual bool tutorialActive() const { return false; }
    virtual void showMenu(MenuUIType /*bars*/) {}
    virtual void showLoadingPopup(const std::string& /*textKey*/) {}
    virtual void hideLoadingPopup() {}
};

}  // namespace Kelmar::inline Hoardkeep
