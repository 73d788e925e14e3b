#pragma once

#include "core/process_wide.h"
#include "events/variable.h"
#include "online/attribution.h"
#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;
struct TorqLoginResult;

struct CommunityRecord {
    bool referred = false;             // whoever has invited the player knows of it, or never will
    int referralCount = 0;             // friends who have followed the player's own invitations
    float referralMultiplier() const;  // as far as the screen counts
};
BOOST_DESCRIBE_STRUCT(CommunityRecord, (), (referred, referralCount))

// The friends whom the player has brought into the game. Each makes all eggs pay more. The backend counts them, and
// hears from here by whose invitation the player has come.
class CommunityController final : public Object {
public:
    static const Ref<CommunityController>& instance() { return singleton<CommunityController>(); }

    // From now on each login brings the count along, and an invitation is passed on as soon as there is an account.
    void init();
    // Gives the player a link for friends. Without an account there is none: nobody would know whose friends they are.
    void invite();
    Ref<Future<int>> getReferralCount();        // as the backend has it now
    BigIntFloat getReferralMultiplier() const;  // on the money in eggs

    void saveCommunityDataToLocal(ProfileData& profile) const;
    void loadCommunityDataFromLocal(const ProfileData& profile);

private:
    using Texts = TorqAppsFlyer::Texts;
    void onLogin(const TorqLoginResult& login);
    void onReceivedConversionData(const Validation<Texts>& conversionData);
    void redeemReferral();
    void claimReferral();
    void setReferralCount(int count);
    void onInviteLinkGenerated(const std::string& link);

    const Ref<Variable<CommunityRecord>> record_ = make<Variable<CommunityRecord>>();
    std::string referrerID_;  // still to be passed on
    std::string cachedLink_;  // of the account that is logged in
    Ref<Registration> loginReg_, conversionDataReg_;

public:
    const Ref<IVariable<CommunityRecord>> record = record_;
};

}  // namespace Kelmar::inline Hoardkeep
