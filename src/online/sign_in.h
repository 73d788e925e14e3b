#pragma once

#include <optional>
#include <string>

#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// Bits: several of them are a sum.
enum class UserPlatform { FaceBook = 1, GooglePlayGames = 2, GameCenter = 4, Apple = 8 };
BOOST_DESCRIBE_ENUM(UserPlatform, FaceBook, GooglePlayGames, GameCenter, Apple)

struct SignInError : Error {
    // The last: somebody is signed in, but not in the way that was asked for.
    enum class Reason { Cancelled, NetworkError, Failed, OtherCredential };
    BOOST_DESCRIBE_NESTED_ENUM(Reason, Cancelled, NetworkError, Failed, OtherCredential)

    SignInError(Reason reason, std::string text) : Error(std::move(text)), reason(reason) {}
    Reason reason;
};

// What a platform says of somebody. The token is a secret, good for one login at the backend.
struct Credential {
    std::string userId, token;
};

// The platforms at which a player may have an account already. Whoever implements it answers each login once, on the
// main thread, in a later frame. Until there is one, no platform is supported.
class ISignIn : public Object {
public:
    virtual bool isSupported(UserPlatform) const { return false; }
    // Who is signed in there, with a new token.
    virtual std::optional<Credential> current(UserPlatform) const { return {}; }
    virtual Ref<Future<Credential>> login(UserPlatform) {
        return Future<>::failure<Credential>(
            Exception(SignInError(SignInError::Reason::Failed, "There is no platform")));
    }
    virtual void logout(UserPlatform) {}
    // Who has signed in there before, without a question to the player.
    virtual Ref<Future<Credential>> quickLogin(UserPlatform platform) {
        if (const auto known = current(platform)) return Future<>::success(*known);
        return Future<>::failure<Credential>(
            Exception(SignInError(SignInError::Reason::Failed, "Nobody has signed in there")));
    }
    // Whether that user still lets the game know who they are.
    virtual Ref<Future<bool>> isAuthorized(UserPlatform, const std::string& /*userId*/) {
        return Future<>::success(false);
    }
};

}  // namespace Kelmar
