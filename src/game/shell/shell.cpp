#include "game/features.h"
#include "game/shell/decorations.h"
#include "game/shell/fonts.h"
#include "game/shell/model_binders.h"
#include "game/shell/rich_text_binders.h"

namespace Kelmar::inline Hoardkeep {

void addShell(Features& game) {
    game.components<RichFontSettings, RichFontChangerLateBinding, LocalizedRichText, RichSynchronizedTimeTimerBinder,
                    RichRealTimeTimerBinder, WidgetStatefulStaticRichBinder, WidgetStatefulRichTextBinder>();
    game.components<CharacterUISpineController, UISpineModelBinder, StaticUISpine, WidgetSpineTriggerBinder,
                    WidgetSkeletonGraphicBinder, SpineSkeletonModelBinder>();
    game.components<AlphaButton, AvoidNotchScript, ButtonSelectedGraphic>();
}

}  // namespace Kelmar::inline Hoardkeep
