#pragma once

#include "core/localized_exception.h"
#include "core/process_wide.h"
#include "observable/map/mutable_map.h"
#include "online/sign_in.h"
#include "online/torq_game_kit.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A login or logout that a platform did not do, in words for the player.
class TorqPlatformException final : public LocalizedException {
public:
    static constexpr char LOGIN_CANCEL[] = "LoginCancel";
    static constexpr char LOGIN_ERROR[] = "LoginError";
    static constexpr char ALREADY_LOGIN[] = "UserAlreadyLogin";
    static constexpr char NETWORK_ERROR[] = "NetworkError";
    static constexpr char APPLE_SIGNOUT[] = "AppleSignout";

    explicit TorqPlatformException(const std::string& code) : LocalizedException("Exception_Platform_" + code) {}
};

struct PlatformLogin {
    UserPlatform platform = UserPlatform::FaceBook;
    Credential credential;
    VerificationData verification;  // what Game Center gives in place of a token
};

// What Sign in with Apple can do besides a login.
class TorqAppleSignIn final : public Object {
public:
    static const Ref<TorqAppleSignIn>& instance() { return singleton<TorqAppleSignIn>(); }

    // The id of whoever has signed in before. Asks the player nothing.
    Ref<Future<std::string>> quickLogin();
    // Whether it still holds: that user is signed in then, and nobody otherwise.
    Ref<Future<bool>> checkCredential(const std::string& userID);
    // Whoever is signed in; without a token when a check has told so.
    std::optional<Credential> current() const;

private:
    std::optional<Credential> checked_;  // who has passed a check without a login since the start
};

// One sign-in platform. A login that is on its way is shared by all who ask for it.
class IPlatform : public Object {
public:
    explicit IPlatform(UserPlatform platform) : platform_(platform) {}
    virtual Ref<Future<PlatformLogin>> login();
    virtual Ref<Future<bool>> logout();  // false when nobody was signed in
    virtual bool isValid() const;        // on this device

protected:
    virtual std::optional<Credential> current() const;  // whoever is signed in
    // What a login answers while somebody is signed in.
    virtual Ref<Future<PlatformLogin>> loginAgain(const Credential& current);
    virtual Exception errorOf(const SignInError& error) const;
    Ref<Future<PlatformLogin>> succeed(const Credential& credential) const;

    const UserPlatform platform_;
    Ref<Future<PlatformLogin>> loginFuture_;
};

// The platforms with which the player can sign in on this device, and which of them belong to the account.
class PlatformController final : public Object {
public:
    PlatformController();
    static const Ref<PlatformController>& instance() { return singleton<PlatformController>(); }

    // `linked` holds the bits of all that belong to the account.
    void overwriteLinkedPlatform(int linked);
    void updatePlatformLinked(UserPlatform platform, bool linked);
    Ref<Future<PlatformLogin>> manualLogin(UserPlatform platform);

private:
    const Ref<IPlatform>& getPlatform(UserPlatform platform);

    const Ref<MutableMap<UserPlatform, bool>> linked_ = make<MutableMap<UserPlatform, bool>>();
    OrderedMap<UserPlatform, Ref<IPlatform>> platforms_;

public:
    const Ref<Map<UserPlatform, bool>> linkedPlatform = linked_;
};

}  // namespace Kelmar::inline Hoardkeep
