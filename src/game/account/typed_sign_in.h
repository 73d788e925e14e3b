#pragma once

#include "core/ordered_map.h"
#include "core/process_wide.h"
#include "online/sign_in.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Stands in for the sign-in platforms: whoever types the same name again, on whatever device, is the same person there.
// A script may name somebody beforehand.
class TypedSignIn final : public ISignIn {
public:
    static const Ref<TypedSignIn>& instance() { return singleton<TypedSignIn>(); }
    // Whoever signs in from now on; nobody does when the name is empty.
    void setPlayer(std::string name) { player_ = std::move(name); }

    bool isSupported(UserPlatform platform) const override;
    std::optional<Credential> current(UserPlatform platform) const override;
    Ref<Future<Credential>> login(UserPlatform platform) override;
    void logout(UserPlatform platform) override { signedIn_.remove(platform); }
    Ref<Future<bool>> isAuthorized(UserPlatform platform, const std::string& userId) override;

private:
    Ref<Future<std::string>> askName(UserPlatform platform) const;

    std::optional<std::string> player_;
    OrderedMap<UserPlatform, std::string> signedIn_;
};

}  // namespace Kelmar::inline Hoardkeep
