#include "features/worldmap/heroevents/HeroEventRegionsController.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "features/festivals/EventDialog.h"
#include "features/heroes/HeroViewer.h"
#include "features/worldmap/heroevents/HeroEventButtonController.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/EventLookups.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "session/GameLaunchData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

/// Shows the start of the next vault, in its own dialog if it has one.
void ShowNextVaultStartDialog() {
  const DateTime now = ClientTime::CurrentTime();
  DateTime first = Never;
  std::string next;
  for (const Row row : GameData::Current().regionSchedulesData) {
    const std::string id = row.GetOr("region_id", "");
    const DateTime start = GetNextTimespanStart(now, row.GetOr("activeTimespan", ""));
    if (!HeroEventRegion::isVaultEvent(id) || start >= first) continue;
    first = start;
    next = id;
  }
  const auto pieces = Split(next, '_');
  if (pieces.size() > 2 && EventDialog::SpawnFromData("hero_vault_" + std::string(pieces[2]), false)) return;
  if (next.empty()) return TellPlayer("hero_vault_closed_title", "hero_vault_closed");
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "hero_vault_closed_title"}, [first](BasicDialogController& dialog) {
        dialog.Object().GetOrAdd<UpdatingTimerText>().Init(
            dialog.DialogMessage, first, "hero_vault_closed_next_time",
            Bound(&dialog, [&dialog] { ScreenDirector::Director().Close(dialog); }));
      });
}

/// Returns false if there is no future event.
bool ShowNextEvent() {
  const Row next = HeroEventButtonController::GetNextEventDataRow();
  return next && EventDialog::SpawnFromData(std::string(next.Key()), false);
}

}  // namespace

void HeroEventRegionsController::Bind(engine::Binding& bind) {
  RegionGroupController::Bind(bind);
  bind("heroViewer", heroViewer_, engine::Need::Optional);
  bind("heroViewerImage", heroViewerImage_, engine::Need::Optional);
  bind.Value("fadeSpeed", fadeSpeed_, 2);
  bind.Value("displayTimeInSecs", displayTimeInSecs_, 10);
  bind.Value("isVault", isVault_);
}

void HeroEventRegionsController::OnDisabled() {
  RegionGroupController::OnDisabled();
  show_.Stop();
  shownHero_.clear();
  SafeSetActive(heroViewerImage_, false);
}

std::string HeroEventRegionsController::AwardedHero() const {
  std::string hero;
  std::string last;
  for (const std::string& key : unlocked_ ? RegionKeys() : std::vector<std::string>()) {
    if (key < last) continue;
    last = key;
    hero = GameData::Current().regionSchedulesData[key].GetOr("awardedHeroXML", "");
  }
  return hero;
}

void HeroEventRegionsController::RefreshHero() {
  if (!heroViewer_ || !ActiveAndEnabled() || !Session::Current().LaunchData().ShowHeroIslandHeroes) return;
  const std::string hero = AwardedHero();
  if (std::exchange(shownHero_, hero) == hero) return;
  show_.Stop();
  SafeSetActive(heroViewerImage_, !hero.empty());
  if (!hero.empty()) show_ = Run(ShowHero(hero));
}

engine::Routine HeroEventRegionsController::ShowHero(std::string heroKey) {
  if (heroViewerImage_) heroViewerImage_->SetOpacity(0);
  co_await engine::NextFrame();
  heroViewer_->DisablePlayEffectOnLoad = true;
  heroViewer_->SetHero(Character::FromHeroKey(heroKey), false);
  while (heroViewer_->IsLoadingHero()) co_await engine::NextFrame();
  for (float opacity = 0; heroViewerImage_ && opacity < 1; co_await engine::NextFrame()) {
    opacity += fadeSpeed_ * static_cast<float>(engine::Driver::Current().DeltaTime());
    heroViewerImage_->SetOpacity(std::min(opacity, 1.0f));
  }
  while (true) {
    heroViewer_->PlayCelebrate();
    co_await engine::Seconds(displayTimeInSecs_);
  }
}

std::vector<std::string> HeroEventRegionsController::RegionKeys() const {
  const WorldMap& map = LocalPlayer().Get<WorldMap>();
  std::vector<std::string> keys;
  for (const auto& region : isVault_ ? map.GetHeroVaultRegions() : map.GetHeroEventRegions())
    keys.push_back(region->regionKey);
  return keys;
}

RiftUnlockController::LockedTexts HeroEventRegionsController::GetUnlockMessageAndTitle() const {
  return {Localized(isVault_ ? "worldmap_herovault_locked" : "worldmap_heroevent_locked"),
          RiftUnlockController::GetUnlockMessageAndTitle().message};
}

void HeroEventRegionsController::OnClick() {
  if (!unlocked_) ShowLocked(GetUnlockMessageAndTitle());
  const bool isOpen = !RegionKeys().empty();
  if (isVault_ && (!unlocked_ || !isOpen)) return ShowNextVaultStartDialog();
  if (unlocked_ && (isOpen || !ShowNextEvent())) OpenHeroEvents(isVault_);
}

void HeroEventRegionsController::UpdateView() {
  RefreshHero();
  if (isVault_ && unlocked_) {
    const bool isOpen = !RegionKeys().empty();
    SafeSetActive(riftOn, isOpen);
    SafeSetActive(riftOff, !isOpen);
  }
  if (isVault_) return NullSafeSetTextFromLoc(title, "hero_vault");
  const Row current = GetCurrentHeroEventData();
  const Row event = current ? current : HeroEventButtonController::GetNextEventDataRow();
  NullSafeSetTextFromLoc(title, event ? event.GetOr("eventTitleKey", "Hero Rift") : "Hero Rift");
}

}  // namespace corvane
