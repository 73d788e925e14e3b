#include "game/register.h"

#include "game/boot/dev_main.h"
#include "game/shell/decorations.h"
#include "game/shell/fonts.h"
#include "game/shell/model_binders.h"
#include "game/shell/rich_text_binders.h"
#include "ui/register.h"

namespace Kelmar::inline Hoardkeep {

void registerGameClasses() {
    TorqStage::UI::registerUIClasses();
    engine::Components::add<DevMain, RichFontSettings, RichFontChangerLateBinding, LocalizedRichText,
                            RichSynchronizedTimeTimerBinder, RichRealTimeTimerBinder, WidgetStatefulStaticRichBinder,
                            WidgetStatefulRichTextBinder>();
    engine::Components::add<CharacterUISpineController, UISpineModelBinder, StaticUISpine, WidgetSpineTriggerBinder,
                            WidgetSkeletonGraphicBinder, SpineSkeletonModelBinder>();
    engine::Components::add<AlphaButton, AvoidNotchScript, ButtonSelectedGraphic>();
}

}  // namespace Kelmar::inline Hoardkeep
