#include "game/register.h"

#include "game/boot/dev_main.h"
#include "game/shell/fonts.h"
#include "game/shell/rich_text_binders.h"
#include "ui/register.h"

namespace Kelmar::inline Hoardkeep {

void registerGameClasses() {
    TorqStage::UI::registerUIClasses();
    engine::Components::add<DevMain, RichFontSettings, RichFontChangerLateBinding, LocalizedRichText, RichSynchronizedTimeTimerBinder,
                            WidgetStatefulStaticRichBinder, WidgetStatefulRichTextBinder>();
}

}  // namespace Kelmar::Hoardkeep
