#pragma once

#include "events/variable.h"
#include "rules/shop/product_info.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// An offer: a product that is sold for a while only. Each leads to the next one.
struct PackageInfo {
    Ref<const ProductInfo> productInfo() const { return ProductInfoManager::instance()->get(productId); }
    int getEffectTime() const;  // seconds; only a few while the game is being made
    int getCoolDown() const;
    bool isAvailable() const;  // the player hasn't bought it yet, and has a use for it

    std::string key;
    std::string purchasedNext, rejectedNext;  // what follows when it was bought, and when it wasn't
    std::string productId;
    std::string templateName;          // of its art
    std::string coolDown, effectTime;  // such as "12h"
    bool active = false;
};
BOOST_DESCRIBE_STRUCT(PackageInfo, (),
                      (key, purchasedNext, rejectedNext, productId, templateName, coolDown, effectTime, active))

class PackageInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const PackageInfo>, PackageInfoManager> {
public:
    PackageInfoManager();
};

// The present offer. It waits until the player has looked at it, runs, and is followed by a rest.
struct PackageRecord : ICooldownTimed {
    DateTime startTime() const override { return DateTime::minimum(); }
    DateTime expiryTime() const override { return endTime; }
    DateTime cooldownEndTime() const override;
    Ref<const PackageInfo> info() const;  // none before the first offer
    bool isRunning() const { return !currentId.empty() && isActive(); }

    std::string currentId;  // empty before the first offer
    bool hasPop = false;    // the player has looked at it, or waits for the first one
    Moment endTime = Moment::planned();

    // Not saved
    bool valid = true;  // can still be sold
};
BOOST_DESCRIBE_STRUCT(PackageRecord, (), (currentId, hasPop, endTime))

// Makes one offer after the other, the first of them a quarter of an hour after the player's first visit.
class PackageController final : public Object {
public:
    static constexpr char STARTER_PACK[] = "Package_Popup_starter";
    static constexpr int BUFFERING_TIME_SECOND = 900;

    PackageController();
    static const Ref<PackageController>& instance() { return singleton<PackageController>(); }

    // Whether an offer waits for the player. When the last one is over, the next is made, to be shown at the next look.
    bool needToDisplayPopup();
    void startCountdown();  // the player has seen the offer, which runs from now on

    void savePackageDataToLocal(ProfileData& profile) const;
    void loadPackageDataFromLocal(const ProfileData& profile);

private:
    void publish(PackageRecord record);
    bool generateNextPackage();
    static Ref<const PackageInfo> getNextValidPackage(Ref<const PackageInfo> info, bool purchased);

    const Ref<Variable<Ref<const PackageRecord>>> package_;

public:
    const Ref<IVariable<Ref<const PackageRecord>>> package = package_;  // told again when the offer ends

private:
    EndWatch end_;
    Ref<Registration> purchaseReg_;
};

}  // namespace Kelmar::inline Hoardkeep
