/*
 * Holds the strings that tie elements to their binders, so that both sides can share one spelling.
 * The string is the name that counts at run time, and it often differs from the constant:
 * enabledProperty is "enable" and fillFinishCBProperty is "fillEndCallback". Two constants with
 * equal strings would compile and then stand for the same property, so a new string has to be
 * compared with those already here. Elements such as the bars write values or attach callbacks
 * under these names, and a second namespace adds further ones in the same form.
 */
#pragma once

// The names under which elements publish their properties and binders watch them. Texts of any other name may be shown
// by a template: {count}.
namespace TorqStage::UI::BinderProperty {

// Visibility and input
inline constexpr char enabledProperty[] = "enable";
inline constexpr char frontProperty[] = "front";
inline constexpr char interactableProperty[] = "interactable";
inline constexpr char selectElementProperty[] = "selectElement";
inline constexpr char alphaProperty[] = "alpha";
// The constants shorten the word to CB in some names and write it out in others, while the strings
// in this group all end in "Callback".
inline constexpr char leftClickCBProperty[] = "leftClickCallback";
inline constexpr char rightClickCBProperty[] = "rightClickCallback";
inline constexpr char doubleClickCBProperty[] = "doubleClickCallback";
inline constexpr char submitCallbackProperty[] = "submitCallback";
inline constexpr char selectCallbackProperty[] = "selectCallback";
inline constexpr char deselectCallbackProperty[] = "deselectCallback";
inline constexpr char cancelCallbackProperty[] = "cancelCallback";
inline constexpr char hoverCBProperty[] = "hoverCallback";
inline constexpr char leftMouseDownCBProperty[] = "leftMouseDownCallback";
inline constexpr char rightMouseDownCBProperty[] = "rightMouseDownCallback";
inline constexpr char leftMouseUpCBProperty[] = "leftMouseUpCallback";
inline constexpr char rightMouseUpCBProperty[] = "rightMouseUpCallback";
inline constexpr char leftLongPressCBProperty[] = "leftLongPressCallback";
inline constexpr char rightLongPressCBProperty[] = "rightLongPressCallback";
inline constexpr char dragClickCBProperty[] = "dragClickCallback";

// Values
inline constexpr char toggleProperty[] = "toggle";
inline constexpr char valueProperty[] = "value";
// The string leaves out "Value", so a search for the constant's wording will not find it.
inline constexpr char sliderValueCallbackProperty[] = "sliderCallback";
// SimpleBar writes nothing here, because its minimum is already taken off both "current" and
// "max".
inline constexpr char minProperty[] = "min";
// SimpleBar writes the size of the range, not its upper end: 200 for 100 to 300. When the upper
// end is 0 it writes the text "-", so a reader must cope with a number and with a text.
inline constexpr char maxProperty[] = "max";
// Counted from the minimum in SimpleBar: 150 in a range from 100 to 300 is written as 50.
inline constexpr char currentValueProperty[] = "current";
inline constexpr char inputCallbackProperty[] = "inputCallback";
inline constexpr char inputValueProperty[] = "inputValue";
inline constexpr char popupListOptionsProperty[] = "popupListOptions";
inline constexpr char popupListIndexProperty[] = "popupListIndex";
inline constexpr char popupListIndexCallbackProperty[] = "popupListIndexCallback";
inline constexpr char stateProperty[] = "state";
// Not to be mixed up with "inputSelected", which is a separate name among the reserved ones.
inline constexpr char isSelectedProperty[] = "selected";

// Texts
inline constexpr char textProperty[] = "text";
// The "changePreview" of PreviewBar is one of the names that are not listed here, and a template
// can show it as {changePreview}.
inline constexpr char templateProperty[] = "template";
inline constexpr char typewriterInstantProperty[] = "typewriterInstant";
inline constexpr char typewriterSpeedProperty[] = "typewriterSpeed";
inline constexpr char typewriterDurationProperty[] = "typewriterDuration";

// Pictures
inline constexpr char spriteNameProperty[] = "spriteName";
inline constexpr char spriteProperty[] = "sprite";
inline constexpr char colorProperty[] = "color";
// A fraction from 0 to 1 in spite of its name, so a quarter is 0.25 and not 25. SimpleBar writes
// one float, but TweenedBar writes a Vector2 with the fractions to start from and to end at, so a
// reader has to know which kind of bar it serves.
inline constexpr char fillPercentProperty[] = "fillPercent";
// TweenedBar writes this apart from the amounts, so a new pace does not touch the fill.
inline constexpr char fillRateProperty[] = "fillRate";
// TweenedBar attaches its action here through onInput instead of writing a value.
inline constexpr char fillFinishCBProperty[] = "fillEndCallback";
inline constexpr char texture2dProperty[] = "texture2d";
inline constexpr char materialParameterProperty[] = "materialParameter";
inline constexpr char textureTilingProperty[] = "textureTiling";
inline constexpr char textureOffsetProperty[] = "textureOffset";

// Places and scrolling
inline constexpr char yPositionProperty[] = "posY";
inline constexpr char xyPositionProperty[] = "posXY";
inline constexpr char worldPositionProperty[] = "worldPosition";
inline constexpr char scrollHorizontalProperty[] = "scrollHorizontal";
inline constexpr char scrollVerticalProperty[] = "scrollVertical";
inline constexpr char scrollValueProperty[] = "scrollValue";
inline constexpr char scrollExpandCallbackProperty[] = "scrollExpandCallback";
inline constexpr char scrollGetItemCountCallbackProperty[] = "scrollGetItemCountCallback";

// Lists
inline constexpr char listProperty[] = "list";
inline constexpr char listPrespawnProperty[] = "listPrespawn";
inline constexpr char repositionProperty[] = "reposition";

// Tweens, animators and curves
inline constexpr char playTweenProperty[] = "playTween";
inline constexpr char playTweenResetProperty[] = "playTweenReset";
inline constexpr char tweenFinishCBProperty[] = "tweenEndCallback";
// "animatorState", "animationState" and plain "state" are three separate properties, and mixing
// them up is no error for the compiler.
inline constexpr char animatorStateProperty[] = "animatorState";
inline constexpr char animatorTriggerProperty[] = "animatorTrigger";
inline constexpr char animatorParameterProperty[] = "animatorParam";
inline constexpr char animatorSpeedProperty[] = "animatorSpeed";
inline constexpr char animationEndCallbackProperty[] = "animationEndCallback";
inline constexpr char animatorPlayProperty[] = "animatorPlay";
inline constexpr char curveInputProperty[] = "curveInput";
inline constexpr char curveOutputNameProperty[] = "curveOutputName";
inline constexpr char animationStateProperty[] = "animationState";

// Timers and bars
inline constexpr char countdownEnableProperty[] = "countdownEnable";
// The string is the bare "countdown", although its neighbours add a word to it.
inline constexpr char countdownAmountProperty[] = "countdown";
inline constexpr char countdownRemainingProperty[] = "remaining";
inline constexpr char countdownRestProperty[] = "countdownRest";
inline constexpr char timeUpCallbackProperty[] = "timeUpCallback";
inline constexpr char timeChangeCallbackProperty[] = "timeChangeCallback";
inline constexpr char timeFormatterProperty[] = "timeFormatter";
inline constexpr char dateTimeProperty[] = "dateTimeValue";
// RollingBar stores both ends of its count as floats. It stays disabled until start(), so the ends
// can be set before anything is shown.
inline constexpr char counterStartValueProperty[] = "startValue";
inline constexpr char counterEndValueProperty[] = "endValue";
// The constructors of RollingBar leave this unset; it is written only by setDuration. Its string
// keeps the "counter" that the two ends drop.
inline constexpr char counterDurationProperty[] = "counterDuration";

// Reserved: no element writes these yet, and no binder watches them.
inline constexpr char effectProperty[] = "effect";
inline constexpr char scaleProperty[] = "scale";
inline constexpr char xPositionProperty[] = "posX";
inline constexpr char zRotationProperty[] = "rotZ";
inline constexpr char targetProperty[] = "target";
inline constexpr char componentEnableProperty[] = "componentEnable";
inline constexpr char hyperlinkProperty[] = "hyperlink";
inline constexpr char hyperlinkClickCallbackProperty[] = "hyperlinkClickCallback";
inline constexpr char hyperlinkHoverCallbackProperty[] = "hyperlinkHoverCallback";
inline constexpr char inputSelectedCallbackProperty[] = "inputSelectedCallback";
inline constexpr char inputSubmitCallbackProperty[] = "inputSubmitCallback";
inline constexpr char gradientProperty[] = "gradient";
inline constexpr char gradientTopProperty[] = "gradientTop";
inline constexpr char gradientBottomProperty[] = "gradientBottom";
inline constexpr char tabContentsProperty[] = "tabContents";
inline constexpr char buttonContentsProperty[] = "buttonContents";
inline constexpr char currentTabProperty[] = "currentTab";
// The one callback whose string ends in "CB" while its constant spells the word out, the reverse
// of the usual pattern here.
inline constexpr char tabChangeCallbackProperty[] = "tabChangeCB";
inline constexpr char tabButtonEnableProperty[] = "tabButtonEnable";
inline constexpr char activeTabProperty[] = "activeTab";
inline constexpr char playTweenDirectionProperty[] = "playTweenDirection";
inline constexpr char progressBarStepsProperty[] = "progressBarSteps";
inline constexpr char progressBarValueChangeCallbackProperty[] = "progressBarValueChangeCallback";
inline constexpr char heightProperty[] = "height";
inline constexpr char widthProperty[] = "width";
// One letter away from the "enable" of enabledProperty, and not the name that elements are shown
// or hidden by.
inline constexpr char widgetEnabledProperty[] = "enabled";
inline constexpr char colorMultiplierProperty[] = "colorMultiplier";
inline constexpr char alphaMultiplierProperty[] = "alphaMultiplier";
inline constexpr char combatTextTypeProperty[] = "textType";
inline constexpr char counterCompleteCallbackProperty[] = "completeCallback";
inline constexpr char texture2dCallbackProperty[] = "texture2dCallback";
// The string drops "Tiling", whereas the matching name for the mask keeps it.
inline constexpr char mainTextureTilingScaleProperty[] = "mainTextureScale";
inline constexpr char mainTextureOffsetProperty[] = "mainTextureOffset";
inline constexpr char maskTilingScaleProperty[] = "maskTilingScale";
inline constexpr char maskTilingOffsetProperty[] = "maskTilingOffset";
inline constexpr char scrollSizeProperty[] = "scrollSize";
inline constexpr char scrollAlphaProperty[] = "scrollAlpha";
inline constexpr char aaBarOpaqueOffsetProperty[] = "opaqueOffset";
inline constexpr char aaBarOpaqueSizeProperty[] = "opaqueSize";
inline constexpr char aaBarPointerSizeProperty[] = "pointerSize";
inline constexpr char aaBarPointerSpeedProperty[] = "pointerSpeed";
inline constexpr char aaBarHitProperty[] = "aaBarHit";
inline constexpr char aaBarHitCallbackProperty[] = "aaBarHitCallback";
inline constexpr char addPopupProperty[] = "addPopup";
inline constexpr char clearPopupProperty[] = "clearPopup";
inline constexpr char recyclePopupProperty[] = "recyclePopup";
inline constexpr char toggleCallbackProperty[] = "toggleCallback";
inline constexpr char popupListOptionCallbackProperty[] = "popupListOptionCallback";
inline constexpr char inputSelectedProperty[] = "inputSelected";
// This string and the next lose the prefix of their constants, but "rtStudio" keeps it. Such short
// words are easily taken twice, so look for them before adding a name.
inline constexpr char rtResourceProperty[] = "resource";
inline constexpr char rtAnimationProperty[] = "animation";
inline constexpr char rtStudioProperty[] = "rtStudio";
// Here the string shares only its first word with the constant.
inline constexpr char multipleRRTStudioProperty[] = "multipleResource";
inline constexpr char keyBindCallbackProperty[] = "keyBindCallback";
inline constexpr char keyBindListenProperty[] = "keyBindListen";
inline constexpr char typewriterLoopProperty[] = "typewriterLoop";
inline constexpr char rtElementConfigProperty[] = "rtElement";
inline constexpr char cameraSizeProperty[] = "cameraSize";
inline constexpr char animatorStopProperty[] = "animatorStop";
inline constexpr char followTargetVisibleProperty[] = "followTargetVisible";
inline constexpr char followTargetMaxVisibleProperty[] = "followTargetMaxVisible";
// Lacks the usual Property ending, so a search for that ending misses it.
inline constexpr char scrollValueChangeCallback[] = "scrollValueChangeCallback";

}  // namespace TorqStage::UI::BinderProperty

namespace Kelmar::inline Hoardkeep::ExtendedBinderProperty {

// Here the string itself contains "Property", unlike the others in this namespace, and has to be
// written that way.
inline constexpr char spriteSizeProperty[] = "spriteSizeProperty";
inline constexpr char spriteFlipX[] = "flipX";
inline constexpr char spriteFlipY[] = "flipY";
inline constexpr char spriteFillHorizontal[] = "fillHorizontal";
inline constexpr char spriteFillVertical[] = "fillVertical";
inline constexpr char scaleHorizontal[] = "scaleHorizontal";
inline constexpr char scaleVertical[] = "scaleVertical";
// The "set" belongs to the constant alone and is not part of the string.
inline constexpr char setUnloopAnimationState[] = "unloopAnimationState";
inline constexpr char spineModelName[] = "spineModelName";
inline constexpr char spineSkinName[] = "spineSkinName";
inline constexpr char timeScale[] = "timeScale";
inline constexpr char skeletonAnimation[] = "skeletonAnimation";
// The constant says hide and the string says "disable"; a binder has to watch for the latter.
inline constexpr char hideUISpine[] = "disableUISpine";
// "GameObj" in the constant is "GO" in the string.
inline constexpr char packageGameObjName[] = "packageGOName";
inline constexpr char packageOnLoaded[] = "packageOnLoaded";

}  // namespace Kelmar::inline Hoardkeep::ExtendedBinderProperty
