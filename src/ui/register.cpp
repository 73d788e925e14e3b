#include "ui/register.h"

#include "host/pools/poolable_component.h"
#include "host/sprite_atlas_holder.h"
#include "ui/button_binders.h"
#include "ui/graphic_binders.h"
#include "ui/highlights.h"
#include "ui/list_binders.h"
#include "ui/stateful_binder.h"
#include "ui/text_binder.h"
#include "ui/timer.h"
#include "ui/tween_binders.h"
#include "ui/value_binders.h"
#include "ui/world_binders.h"

namespace TorqStage::UI {

void registerUIClasses() {
    using engine::Components;
    Components::add<TorqScope, TorqNamespaceScope, TorqUIPanel, WidgetBinder>();
    Components::add<WidgetTextBinder, LocalizedText, WidgetTypeWriterBinder, WidgetTimerBinder,
                    WidgetTimerImageFillBinder>();
    Components::add<WidgetSelectableBinder, WidgetButtonBinder, WidgetButtonHoldBinder, WidgetButtonLongPressBinder,
                    WidgetButtonUpDownBinder, WidgetPointerDownBinder, WidgetSwipeBinder>();
    Components::add<WidgetToggleBinder, WidgetSliderBinder, WidgetDropdownBinder, WidgetInputFieldBinder,
                    WidgetMobileRichInputFieldBinder, WidgetScrollRectBinder, WidgetScrollCallbackBinder,
                    WidgetGridScrollBinder>();
    Components::add<WidgetImageBinder, WidgetRawImageBinder, WidgetMaterialBinder, WidgetImageFillBinder,
                    WidgetImageFillTweenedBinder, WidgetCanvasGroupBinder, WidgetRectBinder, WidgetCurveBinder,
                    WidgetAnimatorBinder>();
    Components::add<WidgetStatefulBinder, WidgetStatefulColorBinder, WidgetStatefulImageBinder,
                    WidgetStatefulImageMaterialBinder>();
    Components::add<WidgetListBinder, WidgetKeyedListBinder, WidgetStaticListBinder, WidgetStaticKeyedListBinder>();
    Components::add<AnchoredPositionTweenBinder, AnchoredDestPositionTweenBinder, PositionPointTweenBinder,
                    RotationTweenBinder, RotationPointTweenBinder, ScaleTweenBinder, UniformScaleTweenBinder,
                    WidgetRawImageRectTweenBinder, WidgetColorAlphaTweenBinder, SpriteColorAlphaTweenBinder,
                    RichColorAlphaTweenBinder, ParticleColorMaxAlphaTweenBinder>();
    Components::add<SpriteBinder, StatefulSpriteBinder, FillableSpriteBinder, FlippableSpriteBinder,
                    WorldSpaceScaleBinder, WorldSpaceButtonBinder, WorldSpaceButtonInteractableBinder,
                    WorldSpaceListBinder>();
    Components::add<HoverGraphic, SelectedGraphic, ScrollViewDeselectOnDrag, ScrollViewMergeWithParentScrollView,
                    TransformSizeUpdate, EnableOnCreated>();
    Components::add<PoolSceneObject, SpriteAtlasHolder>();
}

}  // namespace TorqStage::UI
