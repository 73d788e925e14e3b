#pragma once

#include "engine/texture.h"
#include "engine/web.h"
#include "futures/future_with_progress.h"
#include "host/json_util.h"
#include "host/loading.h"

namespace TorqStage::inline Networking {

using Kelmar::JsonUtil;

enum class HTTPRequest { GET, HEAD, POST, PUT };
BOOST_DESCRIBE_ENUM(HTTPRequest, GET, HEAD, POST, PUT)

// Talks JSON with a web service. Requests carry a token, so they go by https and follow no redirect, and end in time;
// what fails them is a `LocalizedException` that the player may read. Subclasses add headers of their own.
class WebRequestClient : public Object {
public:
    static constexpr int HTTP_TIMEOUT = 30;  // seconds
    static constexpr char AUTH_SEC[] = "BrixOtulaMervinPq";

    using Auth = std::optional<std::string>;  // for one request, in place of the client's token

    static const Ref<WebRequestClient>& instance();

    void setAuthorizationToken(std::string token) { authorizationToken_ = std::move(token); }
    void resetAuthorizationToken();  // to the setting `coupon.authorizationToken`, or `AUTH_SEC`

    // `payload` is a record, or `std::nullopt` for a request without a body. Gives the reply as a T.
    template <class T, class P>
    Ref<FutureWithProgress<T>> makeRequest(HTTPRequest method, const std::string& endpoint, const P& payload,
                                           const Auth& auth = {}) {
        return makeRequest(method, endpoint, payload, auth)->flatmap(attempt([](const std::string& reply) {
            return JsonUtil::deserialize<T>(reply);
        }));
    }
    template <class P>
    Ref<FutureWithProgress<std::string>> makeRequest(HTTPRequest method, const std::string& endpoint, const P& payload,
                                                     const Auth& auth = {}) {
        if constexpr (std::is_same_v<P, std::nullopt_t>)
            return makeRequestJson(method, endpoint, {}, auth);
        else
            return makeRequestJson(method, endpoint, JsonUtil::serialize(payload), auth);
    }
    Ref<FutureWithProgress<std::string>> makeRequestJson(HTTPRequest method, const std::string& endpoint,
                                                         const std::string& jsonBody, const Auth& auth = {});
    Ref<FutureWithProgress<std::string>> download(HTTPRequest method, const std::string& endpoint,
                                                  const std::string& jsonBody, const Auth& auth = {});
    // An image, from anywhere: without the token, and with the engine's error as it is.
    Ref<FutureWithProgress<Ref<engine::Texture>>> getTexture(const std::string& url);

protected:
    WebRequestClient() { resetAuthorizationToken(); }
    const std::string& authorizationToken() const { return authorizationToken_; }

    // The last touch before a request is sent; `auth` as the caller gave it.
    virtual void customizeHttpRequest(engine::WebRequest&, const Auth&) {}
    virtual Exception handleError(const engine::WebRequest& httpRequest);

private:
    std::string authorizationToken_;
};

}  // namespace TorqStage::inline Networking
