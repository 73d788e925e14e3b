#pragma once

#include <string>

#include "core/service.h"

namespace Kelmar::inline Hoardkeep {

// Bars of the screen's frame; their bits combine.
enum class MenuUIType { None = 0, TopBar = 1, BottomBar = 2, LeftBar = 4, All = 7 };

// The popups that are open.
class IPopups : public TorqEngine::Object {
public:
    // Answers the back key. False when no popup is open.
    virtual bool back() { return false; }
};

// What screens ask of the frame around them.
class IShellService : public TorqEngine::Object {
public:
    virtual bool tutorialActive() const { return false; }
    virtual void showMenu(MenuUIType /*bars*/) {}
    virtual void showLoadingPopup(const std::string& /*textKey*/) {}
    virtual void hideLoadingPopup() {}
};

}  // namespace Kelmar::inline Hoardkeep
