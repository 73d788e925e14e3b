#pragma once

#include "core/process_wide.h"
#include "host/web_request_client.h"

namespace Kelmar {

using namespace TorqEngine;

// Ask the backend's own web interface, for tools: one with the secret key of whoever runs the game, the other with the
// session of a player. Set it with `setAuthorizationToken`, or give it with a request.

class PlayFabWebRequestAdmin final : public TorqStage::WebRequestClient {
public:
    static const Ref<PlayFabWebRequestAdmin>& instance() { return singleton<PlayFabWebRequestAdmin>(); }

private:
    void customizeHttpRequest(engine::WebRequest& httpRequest, const Auth& auth) override {
        httpRequest.header("X-SecretKey", auth.value_or(authorizationToken()));
    }
};

class PlayFabWebRequestClient final : public TorqStage::WebRequestClient {
public:
    static const Ref<PlayFabWebRequestClient>& instance() { return singleton<PlayFabWebRequestClient>(); }

private:
    void customizeHttpRequest(engine::WebRequest& httpRequest, const Auth& auth) override {
        httpRequest.header("X-Authorization", auth.value_or(authorizationToken()));
    }
};

}  // namespace Kelmar
