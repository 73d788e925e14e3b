/*
 * Sends requests from the client to a small local server and checks both ends: what arrived there
 * and what the caller gets back. The handlers keep a copy of the request, and finished() runs the
 * engine until the future is complete, so a test looks at the copy after that. Failures are
 * reduced to one text, and the log is searched for values that must be masked in it.
 */
#include "host/web_request_client.h"

#include "core/localized_exception.h"
#include "engine/files.h"
#include "engine/preferences.h"
#include "tests/engine/running_engine.h"
#include "tests/engine/web_server.h"

namespace TorqStage {
namespace {

struct Coupon {
    std::string redeemCode;
    std::string userId;
};
// These names become the keys of the JSON text, in this order.
BOOST_DESCRIBE_STRUCT(Coupon, (), (redeemCode, userId))

struct Reply {
    int gems = 0;
};
BOOST_DESCRIBE_STRUCT(Reply, (), (gems))

class WebRequestClientTest : public RunningEngine, protected WebServer {
protected:
    WebRequestClientTest() {
        server.Post("/redeem", [this](const httplib::Request& request, httplib::Response& reply) {
            got = request;
            reply.set_content(R"({"gems": 5})", "application/json");
        });
        server.Get("/plain", [this](const httplib::Request& request, httplib::Response& reply) {
            got = request;
            // The byte FF cannot occur in UTF-8 and the text is no JSON, so one reply serves two
            // tests: repairing text and failing to read a record.
            reply.set_content("no \xFF json", "text/plain");
        });
        server.Post("/refused", [](const httplib::Request&, httplib::Response& reply) {
            reply.status = 404;
            reply.set_content(R"({"reason": "used up", "sessionToken": "hush"})", "application/json");
        });
        start();
    }
    template <class T>
    Ref<FutureWithProgress<T>> finished(Ref<FutureWithProgress<T>> future) {
        EXPECT_TRUE(engine::Engine::runUntil([&] { return future->isCompleted(); }, 100));
        return future;
    }
    template <class T>
    static std::string failureOf(const Ref<FutureWithProgress<T>>& future) {
        // This stays "none" if the future has not failed. A localized error gives its key, other
        // errors their message.
        std::string key = "none";
        future->onFailure([&](const Exception& error) {
            const auto* localized = error.as<Kelmar::LocalizedException>();
            key = localized ? localized->localizationKey.key : error.message();
        });
        return key;
    }

    const Ref<WebRequestClient> client = WebRequestClient::instance();
    httplib::Request got;
};

TEST_F(WebRequestClientTest, SendsRecordsWithTheTokenAndReadsTheReply) {
    const auto reply =
        finished(client->makeRequest<Reply>(HTTPRequest::POST, address + "/redeem", Coupon{"EGGS4ALL", "ada"}));
    EXPECT_EQ(reply->value().gems, 5);
    EXPECT_EQ(reply->progress(), 1);
    EXPECT_EQ(got.body, R"({"redeemCode":"EGGS4ALL","userId":"ada"})");
    EXPECT_EQ(got.get_header_value("Authorization"), "BrixOtulaMervinPq");
    EXPECT_EQ(got.get_header_value("Content-Type"), "application/json; charset=UTF-8");
    // The code travels in the body as it is but is masked in the log, while the user id stays
    // readable there.
    EXPECT_TRUE(engine::Log::contains("webRequest POST " + address + R"(/redeem {"redeemCode":"***","userId":"ada"})"));
    EXPECT_FALSE(engine::Log::contains("EGGS4ALL"));
}

TEST_F(WebRequestClientTest, ATokenMayBeSetForAllRequestsOrForOne) {
    // The three cases differ: no value means the token of the client, a text replaces it for this
    // request, and an empty text sends none in its place.
    const auto sent = [&](const WebRequestClient::Auth& auth) {
        finished(client->makeRequest(HTTPRequest::GET, address + "/plain", std::nullopt, auth));
        return got.get_header_value("Authorization");
    };
    client->setAuthorizationToken("mine");
    EXPECT_EQ(sent({}), "mine");
    EXPECT_EQ(sent("for once"), "for once");
    EXPECT_EQ(sent(""), "");
    EXPECT_EQ(got.body, "");
    // The setting takes effect after the reset, because a token set on the client comes before it.
    engine::Settings::set("coupon.authorizationToken", "shipped");
    client->resetAuthorizationToken();
    EXPECT_EQ(sent({}), "shipped");
}

TEST_F(WebRequestClientTest, FailuresAreMeantForThePlayer) {
    EXPECT_EQ(failureOf(finished(client->makeRequest<Reply>(HTTPRequest::POST, address + "/refused", Coupon()))),
              "Exception_WebRequest_HttpError");
    // The reply was sent with spaces and is logged without them: it is written anew, with the
    // token masked, right after the status line.
    EXPECT_TRUE(engine::Log::contains(R"(HTTP/1.1 404{"reason":"used up","sessionToken":"***"})"));
    // Nothing is expected to listen on this port, so the connection itself fails, which has
    // another key than a reply with an error status.
    EXPECT_EQ(failureOf(finished(client->makeRequestJson(HTTPRequest::GET, "http://127.0.0.1:1/", {}))),
              "Exception_WebRequest_NetworkError");
    // The invalid byte is replaced by the three bytes of U+FFFD, and the rest of the text is kept.
    EXPECT_EQ(finished(client->makeRequestJson(HTTPRequest::GET, address + "/plain", {}))->value(),
              "no \xEF\xBF\xBD json");
    // The same reply fails once a record is wanted from it. The message is left open here; it just
    // has to be a failure.
    EXPECT_NE(failureOf(finished(client->makeRequest<Reply>(HTTPRequest::GET, address + "/plain", std::nullopt))),
              "none");

    engine::Web::setReachable(false);
    // Without a network the future has failed already when it is returned, so the engine need not
    // run, and the request is not logged.
    const auto offline = client->makeRequestJson(HTTPRequest::GET, address + "/offline", {});
    EXPECT_EQ(failureOf(offline), "Exception_WebRequest_NetworkError");
    EXPECT_FALSE(engine::Log::contains("/offline"));
}

TEST_F(WebRequestClientTest, AReplyWithoutEndIsBrokenOff) {
    server.Get("/endless", [](const httplib::Request&, httplib::Response& reply) {
        reply.set_chunked_content_provider("text/plain", [](std::size_t, httplib::DataSink& sink) {
            static const std::string more(1 << 20, 'a');
            // The write reports false once the client has hung up, which ends the provider. Until
            // then it is called again and again, one megabyte at a time, so the client has to be
            // the one that stops.
            return sink.write(more.data(), more.size());
        });
    });
    const auto reply = client->makeRequestJson(HTTPRequest::GET, address + "/endless", {});
    // The limit is far higher than in finished(), as a lot of data arrives before the client gives
    // up.
    EXPECT_TRUE(engine::Engine::runUntil([&] { return reply->isCompleted(); }, 10000));
    EXPECT_EQ(failureOf(reply), "Exception_WebRequest_NetworkError");
}

TEST_F(WebRequestClientTest, PicturesComeWithoutTheToken) {
    server.Get("/egg.png", [this](const httplib::Request& request, httplib::Response& reply) {
        got = request;
        reply.set_content(engine::Files::read(engine::Paths::content() + "/images/404.png"), "image/png");
    });
    const auto egg = finished(client->getTexture(address + "/egg.png"));
    EXPECT_GT(egg->value()->width(), 2);
    EXPECT_FALSE(got.has_header("Authorization"));
    // No handler exists for this path, so the server answers 404 itself. For pictures the failure
    // is the bare status line and not a localized key.
    EXPECT_EQ(failureOf(finished(client->getTexture(address + "/nothing.png"))), "HTTP/1.1 404");
    EXPECT_TRUE(engine::Log::contains(address + "/nothing.png"));
}

}  // namespace
}  // namespace TorqStage
