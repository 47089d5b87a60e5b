#include "ui/Widgets.h"

#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "ui/CanvasFitting.h"
#include "ui/CharacterPortraitKinds.h"
#include "ui/CountControl.h"
#include "ui/CurrencyFullIndicator.h"
#include "ui/CurrencyHudController.h"
#include "ui/CurrencyTextControl.h"
#include "ui/CurrencyTimer.h"
#include "ui/CustomCheckmarkToggle.h"
#include "ui/DependantActive.h"
#include "ui/Dropdown.h"
#include "ui/EquipmentVis.h"
#include "ui/FireEventController.h"
#include "ui/FloatyTextManagerReward.h"
#include "ui/GenericTooltip.h"
#include "ui/Gradient.h"
#include "ui/IfThen.h"
#include "ui/JewelVis.h"
#include "ui/PanelBase.h"
#include "ui/PlainParts.h"
#include "ui/PlayerInfoPanel.h"
#include "ui/RewardWindowCharacterPanel.h"
#include "ui/ScrollVis.h"
#include "ui/SoundManager.h"
#include "ui/SpriteSheetButton.h"
#include "ui/SpriteSheetImage.h"
#include "ui/StarWidget.h"
#include "ui/TabButtonGroup.h"
#include "ui/TextLocalizationController.h"
#include "ui/TextMarqueeComponent.h"
#include "ui/ToggleButton.h"
#include "ui/ToolTipXController.h"
#include "ui/ToolTipXManager.h"
#include "ui/TweenAdditions.h"
#include "ui/UIDimmer.h"
#include "ui/WaitingSpinner.h"

namespace corvane {

void RegisterWidgets() {
  using engine::Templates;
  Templates::Component<BasicWaitingSpinner>("BasicWaitingSpinner");
  Templates::Component<CharacterPortraitContainer>("CharacterPortraitContainer");
  Templates::Component<CharacterPortraitContainer_CharacterChooser>("CharacterPortraitContainer_CharacterChooser");
  Templates::Component<CharacterPortraitContainer_Barracks>("CharacterPortraitContainer_Barracks");
  Templates::Component<CharacterPortraitContainer_Clickable_MissionLaunch>(
      "CharacterPortraitContainer_Clickable_MissionLaunch");
  Templates::Component<CompoundCountControl>("CompoundCountControl");
  Templates::Component<CurrencyFullIndicator>("CurrencyFullIndicator");
  Templates::Component<CurrencyHudController>("CurrencyHudController");
  Templates::Component<CurrencyPairControl>("CurrencyPairControl", "CurrencyPairControl");
  Templates::Component<CurrencyTextControl>("CurrencyTextControl");
  Templates::Component<CurrencyTimer>("CurrencyTimer");
  Templates::Component<CurrencyTimerToggle>("CurrencyTimerToggle");
  Templates::Component<CustomCheckmarkToggle>("CustomCheckmarkToggle");
  Templates::Component<DependantActive>("DependantActive");
  Templates::Component<Dropdown>("Dropdown", "Dropdown");
  Templates::Component<EquipmentVis>("EquipmentVis");
  Templates::Component<ExtraWideScreenCanvasScaler>("ExtraWideScreenCanvasScaler");
  Templates::Component<FireEventController>("FireEventController");
  Templates::Component<FloatyTextManagerReward>("FloatyTextManagerReward");
  Templates::Component<GenericTooltipTapTarget>("GenericTooltipTapTarget");
  Templates::Component<Gradient>("Gradient");
  Templates::Component<ITActionActivateObjects>("ITActionActivateObjects");
  Templates::Component<ITConditionalGameDef>("ITConditionalGameDef");
  Templates::Component<JewelVis>("JewelVis");
  Templates::Component<LongPressEventTrigger>("LongPressEventTrigger");
  Templates::Component<PlayerInfoPanel>("PlayerInfoPanel");
  Templates::Component<PlaySoundEffect>("PlaySoundEffect");
  Templates::Component<PressAndReleaseTrigger>("PressAndReleaseTrigger");
  Templates::Component<RewardWindowCharacterPanel>("RewardWindowCharacterPanel");
  Templates::Component<RootCanvasHelper>("RootCanvasHelper");
  Templates::Component<ScrollVis>("ScrollVis");
  Templates::Component<SimpleStateCyclingButton>("SimpleStateCyclingButton");
  Templates::Component<SpriteSheetButton>("SpriteSheetButton");
  Templates::Component<SpriteSheetImage>("SpriteSheetImage");
  Templates::Component<StarRankWidget>("StarRankWidget");
  Templates::Component<StarRankWidget3>("StarRankWidget3");
  Templates::Component<TemplatePanelBase>("TemplatePanelBase");
  Templates::Component<TabButtonGroup>("TabButtonGroup", "TabButtonGroup");
  Templates::Component<TextLocalizationController>("TextLocalizationController");
  Templates::Component<TextLocalizationControllerRemote>("TextLocalizationControllerRemote");
  Templates::Component<TextMarqueeComponent>("TextMarqueeComponent");
  Templates::Component<ToolTipXController>("ToolTipXController");
  Templates::Component<ToolTipXControllerLongPress>("ToolTipXControllerLongPress");
  Templates::Component<ToolTipXManager>("ToolTipXManager");
  Templates::Component<TweenAdditions>("TweenAdditions");
  Templates::Component<UIDimmer>("UIDimmer");
  Templates::Component<WaitingSpinner>("WaitingSpinner");

  Templates::Register<PlainParts>("PlainParts");

  engine::Text::SetLocaliser([](engine::Text& text, std::string key) {
    text.Object().GetOrAdd<TextLocalizationController>().textId = std::move(key);
  });
}

}  // namespace corvane
