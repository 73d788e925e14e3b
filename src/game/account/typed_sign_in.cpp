#include "game/account/typed_sign_in.h"

#include "core/localized_exception.h"
#include "engine/engine.h"
#include "engine/web.h"
#include "online/outside_world.h"
#include "rules/flow/shell_service.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr int MAX_NAME = 30;

}  // namespace

bool TypedSignIn::isSupported(UserPlatform platform) const {
    return platform == UserPlatform::FaceBook || platform == UserPlatform::GooglePlayGames;
}

std::optional<Credential> TypedSignIn::current(UserPlatform platform) const {
    const std::string* name = signedIn_.find(platform);
    return name ? std::optional(Credential{*name, *name}) : std::nullopt;
}

Ref<Future<Credential>> TypedSignIn::login(UserPlatform platform) {
    using enum SignInError::Reason;
    const Promise<Credential> answer;
    OutsideWorld::instance()->answer([self = refTo(this), answer, platform] {
        if (!engine::Web::reachable()) return answer.reject(SignInError(NetworkError, "There is no network"));
        self->askName(platform)->onComplete([self, answer, platform](const Validation<std::string>& name) {
            if (name.hasException() || name.value().empty())
                return answer.reject(SignInError(Cancelled, "Nobody has signed in"));
            self->signedIn_[platform] = name.value();
            answer.resolve({name.value(), name.value()});
        });
    });
    return answer.future();
}

Ref<Future<bool>> TypedSignIn::isAuthorized(UserPlatform platform, const std::string& userId) {
    const Promise<bool> answer;
    OutsideWorld::instance()->answer([self = refTo(this), answer, platform, userId] {
        const std::string* name = self->signedIn_.find(platform);
        answer.resolve(name && *name == userId);
    });
    return answer.future();
}

Ref<Future<std::string>> TypedSignIn::askName(UserPlatform platform) const {
    if (player_ || engine::Engine::options().headless) return Future<>::success(player_.value_or(""));
    return Service<IPopups>::get().inquireText(MAX_NAME,
                                               LocalizationKey("OptionUI_Platform_" + toText(platform)).localized(),
                                               LocalizationKey("SignInStandInUI_Text").localized(), true);
}

}  // namespace Kelmar::inline Hoardkeep
