#include "rules/shop/package_controller.h"

#include "online/server_controller.h"
#include "rules/flow/game_run.h"
#include "rules/flow/shell_service.h"
#include "rules/save/profile_data.h"
#include "rules/shop/shop_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

Ref<const PackageInfo> rowOf(const std::string& key) {
    Ref<const PackageInfo> info;
    PackageInfoManager::instance()->tryGetValue(key, info);
    return info;
}

bool isBought(const PackageInfo& info) {
    return ShopController::instance()->getProductPurchasedCount(info.productId) > 0;
}

// Whoever makes the game doesn't wait a day for the next offer.
int shortened(int seconds, int whileBeingMade) { return GameRun::instance()->debug() ? whileBeingMade : seconds; }

int firstWait() { return shortened(PackageController::BUFFERING_TIME_SECOND, 10); }

DateTime after(int seconds) { return SynchronizedTime::now() + TimeSpan::fromSeconds(seconds); }

}  // namespace

int PackageInfo::getEffectTime() const { return shortened(TimeResolver::decodeTime(effectTime), 15); }
int PackageInfo::getCoolDown() const { return shortened(TimeResolver::decodeTime(coolDown), 5); }
bool PackageInfo::isAvailable() const { return active && !isBought(*this) && productInfo()->isUseful(); }

PackageInfoManager::PackageInfoManager() : ExcelConfigInfoManager(&PackageInfo::key) {}

Ref<const PackageInfo> PackageRecord::info() const { return rowOf(currentId); }

DateTime PackageRecord::cooldownEndTime() const {
    const auto offer = info();
    return endTime + TimeSpan::fromSeconds(offer ? offer->getCoolDown() : 0);
}

PackageController::PackageController()
    : package_(make<Variable<Ref<const PackageRecord>>>(std::make_shared<const PackageRecord>())),
      end_([this] { publish(*package->getValue()); }),
      purchaseReg_(ShopController::instance()->onPurchased().register_([this](const Ref<const ProductInfo>& product) {
          PackageRecord record = *package->getValue();
          if (!product->oneTimePurchase || !record.isRunning() || record.info()->productId != product->productId)
              return;
          record.endTime = SynchronizedTime::now();
          publish(record);
      })) {}

void PackageController::publish(PackageRecord record) {
    // One that lies too far ahead was saved while the device's clock was wrong.
    const auto info = record.info();
    const DateTime latest = after(info ? info->getEffectTime() : firstWait());
    if (SynchronizedTime::isSync() && record.endTime > latest) record.endTime = latest;
    end_.expect(record.endTime);
    package_->setValue(std::make_shared<const PackageRecord>(std::move(record)));
}

bool PackageController::needToDisplayPopup() {
    if (Service<IShellService>::get().tutorialActive()) return false;
    PackageRecord record = *package->getValue();
    if (!record.valid) return generateNextPackage();
    if (record.currentId.empty() && !record.hasPop) {
        record.hasPop = true;
        record.endTime = after(firstWait());
        publish(record);
        return false;
    }
    if (!record.hasPop) return true;
    return record.isEnded() && record.isCooldownEnded() && generateNextPackage();
}

// False when nothing is left to offer. The last row rests then, and the chain is asked again from there.
bool PackageController::generateNextPackage() {
    const PackageRecord last = *package->getValue();
    Ref<const PackageInfo> next = last.info();
    if (!next) {
        next = rowOf(STARTER_PACK);
        if (!next->isAvailable()) next = getNextValidPackage(next, true);
    } else {
        next = getNextValidPackage(next, !last.valid || isBought(*next));
    }
    PackageRecord record;
    if (next) {
        record.currentId = next->key;
    } else {
        record.currentId = PackageInfoManager::instance()->allValues().back()->key;
        record.hasPop = true;
        record.endTime = after(-1);
    }
    publish(record);
    return next != nullptr;
}

// The first row behind `info` that can be sold. Those in between are left as if they had been bought.
Ref<const PackageInfo> PackageController::getNextValidPackage(Ref<const PackageInfo> info, bool purchased) {
    do {
        info = rowOf(purchased ? info->purchasedNext : info->rejectedNext);
        purchased = true;
    } while (info && !info->isAvailable());
    return info;
}

void PackageController::startCountdown() {
    PackageRecord record = *package->getValue();
    if (record.hasPop) return;
    record.hasPop = true;
    record.endTime = after(record.info()->getEffectTime());
    publish(record);
}

void PackageController::savePackageDataToLocal(ProfileData& profile) const {
    profile.PackageRecord = *package->getValue();
}

void PackageController::loadPackageDataFromLocal(const ProfileData& profile) {
    PackageRecord record = profile.PackageRecord;
    if (!record.currentId.empty()) {
        const auto info = record.info();
        if (info)
            record.valid = info->isAvailable();
        else
            record = {};  // the table has changed: the chain begins again
    }
    publish(record);
    end_.start();
}

}  // namespace Kelmar::inline Hoardkeep
