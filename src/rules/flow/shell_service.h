#pragma once

#include <string>

#include "core/big_int.h"
#include "core/service.h"
#include "futures/future.h"
#include "rules/flow/tutorial_id.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class CurrencyType;

// Bars of the screen's frame; their bits combine.
enum class MenuUIType { None = 0, TopBar = 1, BottomBar = 2, LeftBar = 4, All = 7 };
constexpr MenuUIType operator|(MenuUIType a, MenuUIType b) {
    return static_cast<MenuUIType>(static_cast<int>(a) | static_cast<int>(b));
}

enum class ConfirmationType { Error, Notification, Warning };
BOOST_DESCRIBE_ENUM(ConfirmationType, Error, Notification, Warning)
enum class ConfirmationResponse { Confirm, Cancel, Watch };
BOOST_DESCRIBE_ENUM(ConfirmationResponse, Confirm, Cancel, Watch)

// The general popups. Every question is answered in the end: by a button, by the back key, or by the next question,
// which refuses the one before. Without a screen the answer is no.
class IPopups : public Object {
public:
    using Answer = Ref<Future<ConfirmationResponse>>;

    // Answers the back key. False when no popup is open.
    virtual bool back() { return false; }

    // `confirmKey` is the end of the button's text key: "OK", "Yes" or "GO".
    virtual Answer inquire(const std::string& /*messageKey*/, const std::string& /*confirmKey*/ = "OK",
                           ConfirmationType = ConfirmationType::Error, bool /*watchEnable*/ = false) {
        return Future<>::success(ConfirmationResponse::Cancel);
    }
    // What is meant for the player is shown, anything else is logged and goes by a general text.
    virtual Answer inquireException(const Exception& /*error*/, const std::string& /*confirmKey*/ = "OK") {
        return Future<>::success(ConfirmationResponse::Cancel);
    }
    virtual Ref<Future<bool>> inquireSpending(CurrencyType, const BigInt& /*amount*/) {
        return Future<>::success(false);
    }
    // Title and description are in the player's language already. Fails when the player gives none.
    virtual Ref<Future<std::string>> inquireText(int /*maxLength*/, const std::string& /*title*/,
                                                 const std::string& /*description*/, bool /*canCancel*/) {
        return Future<>::failure<std::string>("Nobody can be asked");
    }
    // Lies over everything until it is hidden again.
    virtual void showLoading(const std::string& /*messageKey*/) {}
    virtual void hideLoading() {}
};

// Tells the player why something hasn't worked; of an outcome, whether there was something to tell.
inline constexpr struct TellFailure {
    void operator()(const Exception& error) const { Service<IPopups>::get().inquireException(error); }
    template <class T>
    bool operator()(const Validation<T>& outcome) const {
        if (outcome.hasException()) (*this)(outcome.exception());
        return outcome.hasException();
    }
} tellFailure{};

// What screens ask of the frame around them.
class IShellService : public Object {
public:
    virtual bool tutorialActive() const { return false; }
    virtual TutorialID tutorialStep() const { return TutorialID::None; }  // that the player is led through now
    virtual void showMenu(MenuUIType /*bars*/) {}
};

}  // namespace Kelmar::inline Hoardkeep
