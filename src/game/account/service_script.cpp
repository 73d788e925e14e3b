#include <sstream>

#include "core/parse.h"
#include "engine/script.h"
#include "engine/web.h"
#include "game/account/played_advertisements.h"
#include "game/account/request_ad_popup_ui_panel.h"
#include "game/account/typed_sign_in.h"
#include "online/outside_world.h"

// What scripts can do to the services outside the game: "service offline", "service online", "service delay 2",
// "service fail 1350", also with the name of the call that has to fail, "service clock 3600", "service signin Anna",
// and "service ads" with `earned`, `declined`, `failed 509`, `none` or `asked`. "service offer AdBoost_watchAd" offers
// the player an advertisement for one of the daily things.
namespace Kelmar::inline Hoardkeep {
namespace {

float numberOf(const std::string& text) {
    const auto number = parseFloat(text);
    if (!number) throw ArgumentError("\"" + text + "\" is no number");
    return static_cast<float>(*number);
}

void change(const std::string& what, const std::string& value, const std::string& more) {
    auto& world = *OutsideWorld::instance();
    if (what == "offline" || what == "online")
        PlayedAdvertisements::instance()->setReachable(what == "online");
    else if (what == "delay")
        engine::Web::setDelay(numberOf(value));
    else if (what == "clock")
        world.clockAhead = TimeSpan::fromSeconds(numberOf(value));
    else if (what == "fail")
        world.failNext(static_cast<int>(numberOf(value)), more);
    else if (what == "signin")
        TypedSignIn::instance()->setPlayer(value);
    else if (const auto type = enumerationOf<DailyLimitType>().valueOf(value); what == "offer" && type)
        RequestAdPopupUIPanel::instance()->inquire(static_cast<DailyLimitType>(*type));
    else if (const auto ending = enumerationOf<PlayedAdvertisements::Ending>().valueOf(value); what == "ads" && ending)
        PlayedAdvertisements::instance()->setEnding(static_cast<PlayedAdvertisements::Ending>(*ending),
                                                    more.empty() ? 0 : static_cast<int>(numberOf(more)));
    else
        throw ArgumentError("there is no service " + what + " " + value);
}

}  // namespace

void addServiceVerb() {
    engine::Script::add("service", [](std::string_view arguments) -> engine::Script::Waiting {
        std::istringstream words{std::string(arguments)};
        std::string what, value, more;
        words >> what >> value >> more;
        return [=] {
            change(what, value, more);
            return true;
        };
    });
}

}  // namespace Kelmar::inline Hoardkeep
