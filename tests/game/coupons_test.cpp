// Codes as players redeem them, with a small server in place of the coupon service.

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <mutex>

#include "engine/engine.h"
#include "engine/files.h"
#include "game/program.h"
#include "host/json_util.h"
#include "rules/account/redeem_package_controller.h"
#include "tests/engine/web_server.h"

using namespace Kelmar;

namespace {

// Each test fills `coupons`, then play() runs the whole program with a script of clicks against
// the server set up here. What the player sees is checked inside the script and reaches the test
// as the exit code; what the game asked for is checked in `requests`.
class Coupons : public testing::Test, protected WebServer {
protected:
    using Request = RedeemPackageProtocol::RedeemPackageRequest;
    using Coupon = RedeemPackageProtocol::CouponPackageRecord;

    Coupons() {
        server.Post("/redeemPackage", [this](const httplib::Request& asked, httplib::Response& reply) {
            // The server answers on its own thread, so the two containers are guarded here. The
            // tests touch them before and after the program runs.
            const std::lock_guard lock(busy);
            const auto request = JsonUtil::deserialize<Request>(asked.body);
            // Noted before the code is looked up, so refused requests are counted as well.
            requests.push_back(request.redeemCode + "/" + request.userId);
            // Taking the coupon out of the map is what makes it valid once: the same code asked
            // for again finds nothing and gets 410.
            const auto coupon = coupons.extract(request.redeemCode);
            if (coupon)
                reply.set_content(JsonUtil::serialize(Coupon{coupon.key(), false, coupon.mapped()}),
                                  "application/json");
            else
                reply.status = 410;
        });
        start();
    }
    ~Coupons() override { engine::Engine::reset(); }

    // Plays what a player does once the settings are open; the exit code is 0 when everything was as expected.
    int play(const std::string& script) const {
        // The process number keeps tests that run at the same time from overwriting each other's
        // script.
        const std::string file = testing::TempDir() + "coupons-" + std::to_string(getpid());
        engine::Files::writeQuickly(file, R"(state Battle
wait 1
click optionsButton
wait 1
drag option_panel/frame/view 0 1600
wait 1
)" + script);
        const int code = runProgram("coupons",
                                    {"--headless", "--seed", "1", "--set", "tutorial=off", "--set",
                                     "coupon.production=" + address, "--script", file},
                                    "main");
        std::filesystem::remove(file);
        return code;
    }

    // Needs the settings to be open and scrolled, as play() leaves them. It ends with the click,
    // so the caller's script has to wait for the answer.
    static std::string redeem(const std::string& code) {
        return "click redeem code\nwait 0.5\nclick InputField\ntype " + code + "\nclick claimButton\n";
    }

    std::mutex busy;
    std::map<std::string, std::vector<std::string>> coupons;
    std::vector<std::string> requests;
};

}  // namespace

TEST_F(Coupons, PayOnce) {
    coupons["PICNIC24"] = {"Currency(HardCurrency,500)", "Chest(RareChest,2)"};
    EXPECT_EQ(play(redeem("PICNIC24") + R"(until confirmation_receive_inventory_popup_panel
wait 0.5
expect gems/amount 500
key back
wait 0.5
)" + redeem("PICNIC24") +
                   R"(until confirmation_popup_panel
expect gems/amount 500
)"),
              0);
    // Both attempts reached the server, so it was the server's refusal and not the game that kept
    // the gems at 500.
    EXPECT_EQ(requests, (std::vector<std::string>{"PICNIC24/", "PICNIC24/"}));
}

TEST_F(Coupons, AreGivenWholeOrNotAtAll) {
    // The first reward is fine and the second cannot be read. Gems at 0 show that nothing is paid
    // before the whole list is understood.
    coupons["MUDDLED"] = {"Currency(HardCurrency,500)", "Surprise(1)"};
    EXPECT_EQ(play(redeem("MUDDLED") + R"(until confirmation_popup_panel
expect gems/amount 0
)"),
              0);
}

TEST_F(Coupons, ThatHoldNothingOpenNothing) {
    // The server accepts this code but sends an empty list, which has to end in a message and not
    // in an empty list of rewards.
    coupons["HOLLOW"] = {};
    EXPECT_EQ(play(redeem("HOLLOW") + "until confirmation_popup_panel\n"), 0);
}

TEST_F(Coupons, AreTooShortWithoutTheirBlanks) {
    // The blanks are wide ones, as some keyboards type them. They do not count towards the length,
    // so FIVE5 is refused for its five characters although seven were typed.
    coupons["　SIX666　"] = {"Currency(HardCurrency,5)"};
    EXPECT_EQ(play(redeem("　FIVE5　") + R"(until confirmation_popup_panel
key back
wait 0.5
key back
wait 0.5
)" + redeem("　SIX666　") +
                   R"(wait 1
expect gems/amount 5
)"),
              0);
    // The short code never reached the server. The other was sent with its blanks, which is why
    // the map above has them in its key.
    EXPECT_EQ(requests, (std::vector<std::string>{"　SIX666　/"}));
}
