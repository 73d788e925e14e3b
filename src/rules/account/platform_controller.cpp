/*
 * Signs players in to gaming and social platforms through ISignIn and turns each platform's errors
 * into exceptions that the game can show. PlatformController keeps one IPlatform for each kind and
 * a map of which are linked. The base class runs the common login, and subclasses change only what
 * differs: error texts, signing out, or an extra proof of identity. For Apple, TorqAppleSignIn
 * also remembers a user whose credential was merely checked, and ApplePlatform takes that one as
 * signed in.
 */
#include "rules/account/platform_controller.h"

#include "core/extensions/enum_extension.h"
#include "engine/log.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;

class GPGPlatform final : public IPlatform {
public:
    GPGPlatform() : IPlatform(UserPlatform::GooglePlayGames) {}

private:
    // Only the logging differs by reason: a cancelled login is a warning, a failed one an error.
    // What the player is told comes from the base class.
    Exception errorOf(const SignInError& error) const override {
        const std::string line = "Failed to login google play games: " + enumName(error.reason);
        if (error.reason == SignInError::Reason::Cancelled) Log::warning(line);
        if (error.reason == SignInError::Reason::Failed) Log::error(line);
        return IPlatform::errorOf(error);
    }
};

// Apple tells its errors in the player's language itself.
Exception appleError(const Exception& error) {
    const auto* known = error.as<SignInError>();
    // known is null for errors that aren't a SignInError. Those take the path below, where their
    // own message is shown as it is.
    if (known && known->reason == SignInError::Reason::OtherCredential)
        return TorqPlatformException(TorqPlatformException::ALREADY_LOGIN);
    Log::error(error.message());
    return BypassLocalizedException(error.message());
}

template <class T>
Ref<Future<T>> askApple(const std::function<Ref<Future<T>>(ISignIn&)>& question) {
    auto& service = Service<ISignIn>::get();
    // Checked before the question is put, so the service isn't asked about Apple on a device that
    // doesn't support it.
    if (!service.isSupported(UserPlatform::Apple)) return Future<>::failure<T>(LocalizedException::invalidPlatform());
    const Promise<T> answer;
    question(service)->onComplete([answer](const Validation<T>& outcome) {
        outcome.hasException() ? answer.reject(appleError(outcome.exception())) : answer.completeWith(outcome);
    });
    return answer.future();
}

//  Whoever has signed in stays so until the device signs them out.
class ApplePlatform final : public IPlatform {
public:
    ApplePlatform() : IPlatform(UserPlatform::Apple) {}
    Ref<Future<bool>> logout() override {
        // With nobody signed in there is nothing to refuse, so the answer is false and not an
        // error.
        if (!current()) return Future<>::success(false);
        return Future<>::failure<bool>(TorqPlatformException(TorqPlatformException::APPLE_SIGNOUT));
    }

private:
    std::optional<Credential> current() const override { return TorqAppleSignIn::instance()->current(); }
    Ref<Future<PlatformLogin>> loginAgain(const Credential& current) override {
        // A login made in this run still has its whole credential and is handed out again. A user
        // known only from an earlier run or from checkCredential gets one with just the id.
        if (loginFuture_ && loginFuture_->isSuccess()) return loginFuture_;
        Log::warning("Requesting to sign in apple when it is already signed in");
        return succeed({current.userId, ""});
    }
    Exception errorOf(const SignInError& error) const override { return appleError(error); }
};

class FacebookPlatform final : public IPlatform {
public:
    FacebookPlatform() : IPlatform(UserPlatform::FaceBook) {}

private:
    Exception errorOf(const SignInError& error) const override {
        // Cancelling is the player's own choice and isn't logged. The base class still turns it
        // into an exception.
        if (error.reason != SignInError::Reason::Cancelled)
            Log::error(error.message().empty() ? "Facebook gives no reason for a failed login" : error.message());
        return IPlatform::errorOf(error);
    }
};

// Proves who somebody is by a signature. Players sign out in the device's settings.
class GameCenterPlatform final : public IPlatform {
public:
    GameCenterPlatform() : IPlatform(UserPlatform::GameCenter) {}
    Ref<Future<PlatformLogin>> login() override {
        if (!isValid()) return Future<>::failure<PlatformLogin>(LocalizedException::invalidPlatform());
        // loginFuture_ covers only the sign-in itself. The identity is fetched after it for each
        // call, even when the player was signed in already.
        return IPlatform::login()->flatmap([](const PlatformLogin& player) {
            return TorqGameKit::instance()->getIdentity()->map([player](const VerificationData& verification) {
                return PlatformLogin{player.platform, player.credential, verification};
            });
        });
    }
    Ref<Future<bool>> logout() override {
        return Future<>::failure<bool>(TorqPlatformException(TorqPlatformException::APPLE_SIGNOUT));
    }

private:
    // The reason is dropped: a cancelled login gives the same LOGIN_ERROR as any other.
    Exception errorOf(const SignInError&) const override {
        return TorqPlatformException(TorqPlatformException::LOGIN_ERROR);
    }
};

// What is no platform at all.
class DummyPlatform final : public IPlatform {
public:
    using IPlatform::IPlatform;
    Ref<Future<PlatformLogin>> login() override { return refuse<PlatformLogin>(); }
    Ref<Future<bool>> logout() override { return refuse<bool>(); }
    // Keeps these platforms out of the map of linked ones and makes manualLogin refuse them.
    bool isValid() const override { return false; }

private:
    template <class T>
    static Ref<Future<T>> refuse() {
        return Future<>::failure<T>(LocalizedException::invalidPlatform());
    }
};

Ref<IPlatform> createPlatform(UserPlatform platform) {
    switch (platform) {
        case UserPlatform::FaceBook:
            return std::make_shared<FacebookPlatform>();
        case UserPlatform::GooglePlayGames:
            return std::make_shared<GPGPlatform>();
        case UserPlatform::GameCenter:
            return std::make_shared<GameCenterPlatform>();
        case UserPlatform::Apple:
            return std::make_shared<ApplePlatform>();
        // A platform added to the enum is refused everywhere until it gets a case of its own here.
        default:
            return std::make_shared<DummyPlatform>(platform);
    }
}

}  // namespace

bool IPlatform::isValid() const { return Service<ISignIn>::get().isSupported(platform_); }

Ref<Future<PlatformLogin>> IPlatform::login() {
    // The order matters. A running attempt is shared first, then a known user is answered without
    // asking the service to log in, and only then does a new attempt begin. A completed future is
    // not reused here, so a failed login can be tried again.
    if (loginFuture_ && !loginFuture_->isCompleted()) return loginFuture_;
    if (const auto known = current()) return loginAgain(*known);
    const Promise<PlatformLogin> login;
    // Set before the service is asked, so a call that comes in meanwhile finds the attempt under
    // way.
    loginFuture_ = login.future();
    const auto answer = Service<ISignIn>::get().login(platform_);
    answer->onSuccess([platform = platform_, login](const Credential& who) { login.resolve({platform, who, {}}); });
    // self keeps the platform alive until the answer comes, since errorOf is called on it. Errors
    // of other types are wrapped as Failed with their message, so each errorOf can rely on a
    // reason.
    answer->onFailure([self = refTo(this), login](const Exception& error) {
        const auto* known = error.as<SignInError>();
        login.reject(self->errorOf(known ? *known : SignInError(SignInError::Reason::Failed, error.message())));
    });
    return login.future();
}

Ref<Future<bool>> IPlatform::logout() {
    // Read before the logout, because afterwards current() can no longer tell whether anybody was
    // signed in.
    const bool signedIn = current().has_value();
    if (signedIn) Service<ISignIn>::get().logout(platform_);
    return Future<>::success(signedIn);
}

std::optional<Credential> IPlatform::current() const { return Service<ISignIn>::get().current(platform_); }

Ref<Future<PlatformLogin>> IPlatform::loginAgain(const Credential& current) { return succeed(current); }

Ref<Future<PlatformLogin>> IPlatform::succeed(const Credential& credential) const {
    return Future<>::success(PlatformLogin{platform_, credential, {}});
}

Exception IPlatform::errorOf(const SignInError& error) const {
    switch (error.reason) {
        case SignInError::Reason::Cancelled:
            return TorqPlatformException(TorqPlatformException::LOGIN_CANCEL);
        case SignInError::Reason::NetworkError:
            return TorqPlatformException(TorqPlatformException::NETWORK_ERROR);
        // Reasons without a case of their own, Failed and OtherCredential among them, end as a
        // plain login error.
        default:
            return TorqPlatformException(TorqPlatformException::LOGIN_ERROR);
    }
}

Ref<Future<std::string>> TorqAppleSignIn::quickLogin() {
    return askApple<Credential>([](ISignIn& service) { return service.quickLogin(UserPlatform::Apple); })
        ->map([](const Credential& who) { return who.userId; });
}

Ref<Future<bool>> TorqAppleSignIn::checkCredential(const std::string& userID) {
    // The question is called before askApple returns, so it may hold userID by reference. The
    // lambda for the answer runs later and needs its copy.
    return askApple<bool>([&](ISignIn& service) { return service.isAuthorized(UserPlatform::Apple, userID); })
        ->map([this, userID](bool authorized) {
            // Cleared first, so that current() below tells only what the service itself knows. A
            // refused user is logged out; an accepted one is kept in checked_ only when the
            // service has none. If the check itself fails, this isn't reached and the former value
            // stays.
            checked_.reset();
            if (!authorized)
                Service<ISignIn>::get().logout(UserPlatform::Apple);
            else if (!current())
                checked_ = Credential{userID, ""};
            return authorized;
        });
}

std::optional<Credential> TorqAppleSignIn::current() const {
    const auto known = Service<ISignIn>::get().current(UserPlatform::Apple);
    // The service's credential goes first, as checked_ holds no more than the id.
    return known ? known : checked_;
}

PlatformController::PlatformController() {
    // Only platforms that are valid here get an entry, unlinked at first. The update methods
    // change existing entries and add none.
    for (const auto platform : EnumExtension::getValuesAs<UserPlatform>())
        if (getPlatform(platform)->isValid()) linked_->add(platform, false);
}

void PlatformController::overwriteLinkedPlatform(int linked) {
    // Reads linked as a set of bits, one for each platform. With linked = 5, a platform of value 4
    // becomes linked, as 5 & 4 = 4, and one of value 2 unlinked, as 5 & 2 = 0. Whatever isn't in
    // the mask is reset.
    for (const auto platform : linked_->getKeys())
        linked_->update(platform, (linked & static_cast<int>(platform)) != 0);
}

void PlatformController::updatePlatformLinked(UserPlatform platform, bool linked) {
    if (linked_->containsKey(platform)) return linked_->update(platform, linked);
    Log::warning("updating platform status on invalid platform: " + toText(platform));
}

Ref<Future<PlatformLogin>> PlatformController::manualLogin(UserPlatform platform) {
    const auto& asked = getPlatform(platform);
    // The login in the base class doesn't look at isValid, so it is checked here.
    return asked->isValid() ? asked->login() : Future<>::failure<PlatformLogin>(LocalizedException::invalidPlatform());
}

const Ref<IPlatform>& PlatformController::getPlatform(UserPlatform platform) {
    auto& known = platforms_[platform];
    // The same object has to be returned each time, because it holds loginFuture_: with a new one,
    // a second login couldn't find the attempt under way.
    if (!known) known = createPlatform(platform);
    return known;
}

}  // namespace Kelmar::inline Hoardkeep
