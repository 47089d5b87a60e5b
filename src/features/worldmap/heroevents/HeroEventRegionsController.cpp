#include "features/worldmap/heroevents/HeroEventRegionsController.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/heroes/HeroViewer.h"
#include "features/hud/EventButtonController.h"
#include "features/worldmap/regions/DailyRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/EventLookups.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "session/GameLaunchData.h"
#include "ui/BasicDialogPresenter.h"
#include "ui/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Says when the next vault opens, by its own dialog if it has one.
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
  const auto& openEventDialog = EventButtonController::openEventDialog;
  if (pieces.size() > 2 && openEventDialog && openEventDialog("hero_vault_" + std::string(pieces[2]), false)) return;
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "hero_vault_closed_title",
       .message = next.empty()
                      ? "hero_vault_closed"
                      : Localized("hero_vault_closed_next_time", {TimeTools::GetPrettyStringForTime(first - now)})});
}

}  // namespace

void HeroEventRegionsController::Bind(engine::Binding& bind) {
  RegionGroupController::Bind(bind);
  bind("heroViewer", heroViewer_, engine::Need::Optional);
  bind.Value("displayTimeInSecs", displayTimeInSecs_, 10);
  bind.Value("isVault", isVault_);
}

void HeroEventRegionsController::OnEnabled() {
  if (heroViewer_ && Session::Current().LaunchData().ShowHeroIslandHeroes) Run(ShowHero());
}

engine::Routine HeroEventRegionsController::ShowHero() {
  co_await engine::NextFrame();
  std::vector<std::string> keys = RegionKeys();
  if (keys.empty()) co_return;
  std::ranges::sort(keys);
  const std::string hero = GameData::Current().regionSchedulesData[keys.back()].GetOr("awardedHeroXML", "");
  if (hero.empty()) co_return;
  heroViewer_->DisablePlayEffectOnLoad = true;
  heroViewer_->SetHero(Character::FromHeroKey(hero));
  while (true) {
    co_await engine::Seconds(displayTimeInSecs_);
    heroViewer_->PlayCelebrate();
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
  if (isVault_ && (!unlocked_ || RegionKeys().empty()))
    ShowNextVaultStartDialog();
  else if (unlocked_)
    OpenHeroEvents(isVault_);
}

void HeroEventRegionsController::UpdateView() {
  const Row event = GetCurrentHeroEventData();
  if (isVault_)
    NullSafeSetTextFromLoc(title, "hero_vault");
  else if (event)
    NullSafeSetTextFromLoc(title, event.GetOr("eventTitleKey", "Hero Rift"));
}

}  // namespace corvane
