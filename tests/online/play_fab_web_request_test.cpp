#include "online/play_fab_web_request.h"

#include <gtest/gtest.h>

#include "tests/engine/running_engine.h"
#include "tests/engine/web_server.h"

namespace Kelmar {
namespace {

class PlayFabWebRequests : public RunningEngine, protected WebServer {
protected:
    PlayFabWebRequests() {
        server.Post("/Admin/GetTitleData", [this](const httplib::Request& request, httplib::Response& reply) {
            got = request;
            reply.set_content("{}", "application/json");
        });
        server.Post("/moved", [](const httplib::Request&, httplib::Response& reply) {
            reply.set_redirect("/Admin/GetTitleData", 307);
        });
        start();
    }
    // What stands in a header of the request that has arrived; empty when none has.
    std::string sent(const Ref<TorqStage::WebRequestClient>& client, const std::string& path, const char* header,
                     const TorqStage::WebRequestClient::Auth& auth = {}) {
        got = {};
        const auto reply = client->makeRequestJson(TorqStage::HTTPRequest::POST, address + path, "{}", auth);
        EXPECT_TRUE(engine::Engine::runUntil([&] { return reply->isCompleted(); }, 100));
        EXPECT_EQ(reply->isSuccess(), !got.path.empty());
        return got.get_header_value(header);
    }
    httplib::Request got;
};

TEST_F(PlayFabWebRequests, CarryTheirSecretToTheAddressThatWasNamed) {
    const std::pair<Ref<TorqStage::WebRequestClient>, const char*> clients[] = {
        {PlayFabWebRequestAdmin::instance(), "X-SecretKey"}, {PlayFabWebRequestClient::instance(), "X-Authorization"}};
    for (const auto& [client, header] : clients) {
        client->setAuthorizationToken("mine");
        EXPECT_EQ(sent(client, "/Admin/GetTitleData", header), "mine");
        EXPECT_EQ(sent(client, "/Admin/GetTitleData", header, "for once"), "for once");
        EXPECT_EQ(sent(client, "/moved", header), "");
    }
}

}  // namespace
}  // namespace Kelmar
