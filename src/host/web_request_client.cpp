/*
 * Sends requests to a web service and turns their replies into futures of text, bytes or textures.
 * JSON requests all pass through one method, which logs them with secrets hidden, sets token,
 * headers and timeout, lets a subclass adjust the request and then sends it. A failed reply goes
 * through an overridable handler that picks the exception for the future. Textures take a path of
 * their own, without token or handler.
 */
#include "host/web_request_client.h"

#include <algorithm>
#include <boost/json/serialize.hpp>

#include "core/localized_exception.h"
#include "core/process_wide.h"
#include "engine/log.h"
#include "engine/preferences.h"

namespace TorqStage::inline Networking {
namespace {

using Outcome = engine::WebRequest::Outcome;

// Letters are lowered by hand, for A to Z only, so the locale plays no part. The marks match
// anywhere in a name: "accessToken" is hidden, and so is "author", because it contains "auth". The
// coupon's name must match as a whole.
bool secret(std::string_view name) {
    std::string lower(name);
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    if (lower == "redeemcode") return true;
    const char* const marks[] = {"token", "secret", "password", "auth"};
    return std::any_of(std::begin(marks), std::end(marks),
                       [&](const char* mark) { return lower.find(mark) != std::string::npos; });
}

// A member with a secret name loses its whole value, even an object or a list; others are searched
// further down. {"user": {"authToken": "x"}, "n": 1} becomes {"user": {"authToken": "***"}, "n":
// 1}. A bare string in a list has no name to judge by and stays.
void hideSecrets(boost::json::value& value) {
    if (auto* list = value.if_array()) std::for_each(list->begin(), list->end(), hideSecrets);
    if (auto* object = value.if_object())
        for (auto& member : *object) secret(member.key()) ? void(member.value() = "***") : hideSecrets(member.value());
}

// A body as the log may show it: nothing in it opens an account or pays out a coupon.
std::string forLog(const std::string& body) {
    if (body.empty()) return {};
    try {
        auto value = parseJson(body);
        hideSecrets(value);
        return boost::json::serialize(value);
    } catch (const JsonError&) {
        // Without names there is no telling what is secret, so only the size is shown.
        return std::to_string(body.size()) + " bytes";
    }
}

// Gives `std::make_shared` a public constructor, as the base class's own is protected.
struct SharedClient final : WebRequestClient {};

}  // namespace

// Created at the first call. Its callers share one token, so setting it here affects the later
// requests of them all.
const Ref<WebRequestClient>& WebRequestClient::instance() {
    static constinit ProcessWide<Ref<WebRequestClient>> client;
    if (!*client) *client = std::make_shared<SharedClient>();
    return *client;
}

// The setting is read here and not for each request, so a change to it takes effect at the next
// reset.
void WebRequestClient::resetAuthorizationToken() {
    authorizationToken_ = engine::Settings::get("coupon.authorizationToken", AUTH_SEC);
}

Ref<FutureWithProgress<std::string>> WebRequestClient::makeRequestJson(HTTPRequest method, const std::string& endpoint,
                                                                       const std::string& jsonBody, const Auth& auth) {
    return download(method, endpoint, jsonBody, auth)->map([](const std::string& bytes) { return validText(bytes); });
}

Ref<FutureWithProgress<std::string>> WebRequestClient::download(HTTPRequest method, const std::string& endpoint,
                                                                const std::string& jsonBody, const Auth& auth) {
    // Being offline comes back as a failed future, not as an exception thrown at the caller, and
    // nothing is sent.
    if (!engine::Web::reachable())
        return FutureWithProgress<>::failure<std::string>(Exception(Kelmar::LocalizedException::networkError()));
    engine::Log::info("webRequest " + toText(method) + " " + endpoint + " " + forLog(jsonBody));
    const auto request = std::make_shared<engine::WebRequest>(endpoint);
    request->method = toText(method);
    // An `auth` that holds an empty string still counts as given and replaces the token.
    request->header("Authorization", auth.value_or(authorizationToken_));
    request->header("Content-Type", "application/json; charset=UTF-8");
    request->body = jsonBody;
    request->timeout = HTTP_TIMEOUT;
    request->secret = true;
    // Comes after the defaults, so that a subclass can replace them, and before sending, after
    // which changes would be too late.
    customizeHttpRequest(*request, auth);
    request->send();
    // The callback holds a reference to the client, because handleError may be needed long after
    // the caller has let go of it.
    return futureOf(Ref(request), [self = refTo(this)](engine::WebRequest& reply) {
        if (reply.outcome() != Outcome::Success) self->handleError(reply).rethrow();
        return reply.bytes();
    });
}

// The details go to the log only; the returned exception tells just a network failure from any
// other. An override must return its exception, which download then throws.
Exception WebRequestClient::handleError(const engine::WebRequest& httpRequest) {
    engine::Log::error(httpRequest.errorText() + forLog(httpRequest.text()));
    if (httpRequest.outcome() == Outcome::NetworkFailure) return Kelmar::LocalizedException::networkError();
    return Kelmar::LocalizedException::httpError();
}

Ref<FutureWithProgress<Ref<engine::Texture>>> WebRequestClient::getTexture(const std::string& url) {
    engine::Log::info("webRequest getTexture " + url);
    const auto request = std::make_shared<engine::WebRequest>(url);
    request->send();
    // The address is copied, since the reply arrives after the caller's string may have gone.
    return futureOf(Ref(request), [url](engine::WebRequest& reply) {
        if (reply.outcome() != Outcome::Success) {
            engine::Log::error(reply.errorText());
            engine::Log::error(url);
            throw Error(reply.errorText());
        }
        auto texture = std::make_shared<engine::Texture>(2, 2);
        texture->load(reply.bytes());
        return Ref<engine::Texture>(texture);
    });
}

}  // namespace TorqStage::inline Networking
