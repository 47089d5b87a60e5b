/*
 * Runs a place on the map that stays locked until the player has completed a certain story region
 * at a certain difficulty. OnCreated starts with the locked look, lets CheckUnlockState correct it
 * and keeps listening for progress while the lock holds. The switch itself is silent; a
 * FeatureUnlockedMessage starts the presentation, which opens MapUnlockDialog and fades the
 * shroud. OnDisabled cuts a running presentation short so that the shroud does not remain. Taps
 * lead either to the screen of the place or to a hint about what unlocks it.
 */
#include "features/worldmap/board/RiftUnlockController.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Tween.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/Indicators.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/board/events.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// The bound fields hold names of game definitions, not the story key or difficulty themselves.
// This looks up the value, and an empty or unknown name gives an empty string.
std::string Tunable(const std::string& name) {
  return name.empty() ? std::string() : GameData::Current().gameDefs.GetOr(name, "");
}

}  // namespace

void RiftUnlockController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("title", title, Optional);
  bind("lockedText", lockedText, Optional);
  bind("riftOn", riftOn, Optional);
  bind("riftOff", riftOff, Optional);
  bind("shroud", shroud, Optional);
  bind("currencyFullIndicator", currencyFullIndicator, Optional);
  bind("festivalWidget", festivalWidget, Optional);
  bind.Value("onClickScreenKey", onClickScreenKey);
  bind.Value("gameDefStoryKeyUnlock", gameDefStoryKeyUnlock);
  bind.Value("gameDefStoryDiffUnlock", gameDefStoryDiffUnlock);
  bind.Value("indicatorLocation", indicatorLocation);
  bind.Value("fadeAnimationName", fadeAnimationName_, "cloudOut");
  bind.Value("animationLength", animationLength_, animationLength_);
  bind.Action(
      "OnClick", [this] { OnClick(); }, Optional);
}

void RiftUnlockController::OnCreated() {
  if (riftOn) riftOn->onClick.Add([this] { OnClick(); });
  // Hide places whose screen does not exist.
  if (!onClickScreenKey.empty() && std::ranges::count(engine::Templates::Keys(), onClickScreenKey) == 0)
    return Object().SetActive(false);
  SafeSetActive(riftOn, false);
  SafeSetActive(riftOff, true);
  SafeSetActive(festivalWidget, false);
  CheckUnlockState(true);
  if (!unlocked_) {
    // Accepts any arguments, so the same function serves for the direct call below and as a
    // listener.
    const auto showText = [this](const auto&...) { NullSafeSetText(lockedText, GetUnlockMessageAndTitle().message); };
    showText();
    Listen<LocaleChanged>(showText);
    const auto check = [this](const auto&) { CheckUnlockState(false); };
    // Kept apart from the other listeners because CheckUnlockState clears this list as soon as the
    // place is unlocked.
    untilUnlocked_.push_back(EventManager::Listen<UpdateStoryProgressMessage>(check));
    untilUnlocked_.push_back(EventManager::Listen<WorldMapUpdatedMessage>(check));
  }
  // Listen even if the place is already unlocked, because the battle that unlocked it has destroyed the board.
  Listen<FeatureUnlockedMessage>([this](const auto& message) {
    // The message names the feature, while the field holds the definition's name: a feature "abc"
    // matches "abc_unlockedStoryKey".
    if (gameDefStoryKeyUnlock == message.feature + "_unlockedStoryKey" && title)
      Run(MoveToAndShowUnlock(title->GetText()));
  });
  // Events begin and end with the day, when the server sends the map again.
  Listen<WorldMapUpdatedMessage>([this](const auto&) { RefreshIndicator(); });
}

void RiftUnlockController::OnDisabled() {
  if (showingUnlocking_) ExitShowUnlock();
}

void RiftUnlockController::CheckUnlockState(bool isInit) {
  if (!unlocked_) {
    const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(Tunable(gameDefStoryKeyUnlock));
    // The region must exist and be completed at the required difficulty. Nothing here sets
    // unlocked_ back, so later calls skip the test.
    if (region && region->HasCompleted(Tunable(gameDefStoryDiffUnlock))) {
      unlocked_ = true;
      untilUnlocked_.clear();
      SafeSetActive(riftOn, true);
      SafeSetActive(riftOff, false);
    }
  }
  // Set directly only at the start. On a later unlock the shroud stays, so that FadeShroud has
  // something to fade.
  if (isInit) SafeSetActive(shroud, !unlocked_);
  if (currencyFullIndicator) currencyFullIndicator->SetUnlocked(unlocked_);
}

RiftUnlockController::LockedTexts RiftUnlockController::GetUnlockMessageAndTitle() const {
  const Row region = GameData::Current().storyRegionData.Find(Tunable(gameDefStoryKeyUnlock));
  // An unknown region or one without a title leaves the name in the message empty.
  const std::string name = region ? region.GetOr("title", "") : "";
  return {Localized("worldmap_area_locked"),
          Localized("worldmap_defeat_to_unlock", {name.empty() ? std::string() : Localized(name)})};
}

void RiftUnlockController::ShowLocked(const LockedTexts& texts) const { TellPlayer(texts.title, texts.message); }

void RiftUnlockController::OnClick() {
  if (!unlocked_) return ShowLocked(GetUnlockMessageAndTitle());
  // An unlocked place without a screen ignores the tap.
  if (!onClickScreenKey.empty()) ScreenDirector::Director().PushScreenWithKey(onClickScreenKey);
}

void RiftUnlockController::RefreshIndicator() {
  if (!festivalWidget) return;
  const Row row = FindIndicator(indicatorLocation);
  SafeSetActive(festivalWidget, bool(row));
  // A tap on the icon acts like a tap on the place, including the hint while it is locked.
  if (row) festivalWidget->SafeInitIcon(row.GetOr("iconBundle", ""), row.GetOr("icon", ""), [this] { OnClick(); });
}

// --- unlocking ---

engine::Routine RiftUnlockController::MoveToAndShowUnlock(std::string unlockText, std::string message) {
  // Set before the first wait, so that OnDisabled can finish the presentation at any point of it.
  showingUnlocking_ = true;
  MapUnlockDialog::ShowFor(Object(), Localized("worldmap_unlocked_region", {Localized(unlockText)}),
                           std::move(message));
  co_await engine::NextFrame();
  co_await FadeShroud();
}

engine::Routine RiftUnlockController::FadeShroud() {
  if (shroud) {
    shroud->ForEachInChildren<engine::TweenAnimation>([this](engine::TweenAnimation& animation) {
      // Other animations below the shroud are left alone; the id has to equal the bound name,
      // "cloudOut" by default.
      if (animation.Id() == fadeAnimationName_) animation.GetTween().Restart();
    });
    // Waits for the configured time, not for the animations themselves. If their length changes,
    // animationLength_ must follow, or the shroud vanishes in the middle of the fade.
    co_await engine::Seconds(animationLength_);
    SafeSetActive(shroud, false);
  }
  showingUnlocking_ = false;
}

// Jumps to the state that FadeShroud ends with, without waiting.
void RiftUnlockController::ExitShowUnlock() {
  showingUnlocking_ = false;
  SafeSetActive(shroud, false);
}

}  // namespace corvane
