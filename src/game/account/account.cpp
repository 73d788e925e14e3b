/*
 * Wires this part of the game together at startup: it puts an implementation behind each service
 * interface and then registers the panels with the paths of their layouts. Code elsewhere reaches
 * these services through `Service<...>::get()` and so depends on the interface alone.
 */
#include "game/account/confirm_overwrite_save_popup_ui_panel.h"
#include "game/account/played_advertisements.h"
#include "game/account/rating_popup_ui_panel.h"
#include "game/account/redeem_coupon_popup_ui_panel.h"
#include "game/account/referral_ui_panel.h"
#include "game/account/request_ad_popup_ui_panel.h"
#include "game/account/typed_sign_in.h"
#include "game/features.h"
#include "online/attribution.h"
#include "online/folder_backend.h"
#include "online/notifications.h"
#include "online/torq_game_kit.h"
#include "online/torq_iron_source.h"

// The screens of signing in, cloud saves, advertisements, friends and gifts, and the services of this machine behind
// them.
namespace Kelmar::inline Hoardkeep {
namespace {

// Lets code that knows only `ISaveChoice` put its question to the popup; the popup's future is
// handed on unchanged.
struct SaveChoice final : ISaveChoice {
    Ref<Future<ConfirmOverwriteResponse>> inquire(const StatisticDisplay& cloudRecord,
                                                  const StatisticDisplay& localRecord) override {
        return ConfirmOverwriteSavePopupUIPanel::instance()->inquire(cloudRecord, localRecord);
    }
};

}  // namespace

// Declared by hand, so its definition must keep this signature and sit in this namespace, or
// linking fails.
void addServiceVerb();

void addAccount(Features& game) {
    addServiceVerb();
    Service<IBackend>::install(std::make_shared<FolderBackend>());
    Service<ISignIn>::install(TypedSignIn::instance());
    Service<IGameKit>::install(std::make_shared<LocalGameKit>());
    // The adapter is handed the shared `PlayedAdvertisements`, the same object on which a script
    // calls `setEnding` or `setReachable`.
    Service<IAdService>::install(std::make_shared<TorqIronSource>(PlayedAdvertisements::instance()));
    Service<IAttribution>::install(std::make_shared<LocalAttribution>());
    Service<INotification>::install(std::make_shared<AndroidNotificationManager>());
    Service<ISaveChoice>::install(std::make_shared<SaveChoice>());
    game.panel<ConfirmOverwriteSavePopupUIPanel>("UIDragon/ConfirmationPopup/confirm_overwrite_save_popup_panel");
    game.panel<RequestAdPopupUIPanel>("UIDragon/RequestAdPopup/request_ad_popup_panel");
    // The dialog that `PlayedAdvertisements::ask` opens through `instance()`.
    game.panel<PlayedAdUIPanel>("UIDragon/RequestAdPopup/played_ad_panel");
    game.panel<ReferralUIPanel>("PanelUI/Referral/referral_panel");
    game.panel<RedeemCouponPopupUIPanel>("UIDragon/Options/redeem_coupon_popup_panel");
    game.panel<RatingPopupUIPanel>("PanelUI/Popup/rating_popup_panel");
    game.states<ReferralState>();
}

}  // namespace Kelmar::inline Hoardkeep
