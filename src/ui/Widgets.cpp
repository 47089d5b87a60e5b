#include "ui/Widgets.h"

#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "ui/SoundManager.h"
#include "ui/controls/CountControl.h"
#include "ui/controls/CustomCheckmarkToggle.h"
#include "ui/controls/DependantActive.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/FireEventController.h"
#include "ui/controls/Gradient.h"
#include "ui/controls/GrowIn.h"
#include "ui/controls/IfThen.h"
#include "ui/controls/PanelBase.h"
#include "ui/controls/SpriteSheetImage.h"
#include "ui/controls/ToggleButton.h"
#include "ui/controls/TweenAdditions.h"
#include "ui/currency/CurrencyFullIndicator.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/currency/CurrencyTimer.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/heroes/JewelVis.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/heroes/ScrollVis.h"
#include "ui/heroes/StarWidget.h"
#include "ui/lists/SoftEnds.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/CanvasFitting.h"
#include "ui/screens/PlainParts.h"
#include "ui/screens/ScreenFade.h"
#include "ui/screens/UIDimmer.h"
#include "ui/screens/WaitingSpinner.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/GenericTooltip.h"
#include "ui/texts/TextLocalizationController.h"
#include "ui/texts/TextMarqueeComponent.h"
#include "ui/texts/ToolTipXController.h"
#include "ui/texts/ToolTipXManager.h"

namespace corvane {

void RegisterWidgets() {
  using engine::Templates;
  Templates::Components<
      ArtifactVis, BasicWaitingSpinner, CharacterPortraitContainer, CharacterPortraitContainer_CharacterChooser,
      CharacterPortraitContainer_Barracks, CharacterPortraitContainer_Clickable_MissionLaunch, CompoundCountControl,
      CurrencyFullIndicator, CurrencyHudController, CurrencyTextControl, CurrencyTimer, CurrencyTimerToggle,
      CustomCheckmarkToggle, DependantActive, EquipmentVis, ExtraWideScreenCanvasScaler, FireEventController,
      FloatyTextManagerReward, GenericTooltipTapTarget, Gradient, GrowIn, ITActionActivateObjects, ITConditionalGameDef,
      JewelVis, LongPressEventTrigger, PlayerInfoPanel, PlaySoundEffect, PressAndReleaseTrigger,
      RewardWindowCharacterPanel, RootCanvasHelper, ScreenFade, ScrollVis, SimpleStateCyclingButton, SoftEnds,
      SpriteSheetImage, StarRankWidget, StarRankWidget3, TemplatePanelBase, TextLocalizationController,
      TextLocalizationControllerRemote, TextMarqueeComponent, ToolTipXController, ToolTipXControllerLongPress,
      ToolTipXManager, TweenAdditions, UIDimmer, WaitingSpinner>();
  Templates::Component<CurrencyPairControl>("CurrencyPairControl", "CurrencyPairControl");
  Templates::Component<Dropdown>("Dropdown", "Dropdown");
  Templates::Component<TabButtonGroup>("TabButtonGroup", "TabButtonGroup");

  Templates::Register<PlainParts>("PlainParts");

  engine::Text::SetLocaliser([](engine::Text& text, std::string key) {
    text.Object().GetOrAdd<TextLocalizationController>().textId = std::move(key);
  });
}

}  // namespace corvane
