#include "features/worldmap/heroevents/ScrollableHeroEventRegionCell.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroViewer.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

Row ScheduleOf(const std::string& regionKey) { return GameData::Current().regionSchedulesData[regionKey]; }

}  // namespace

void ScrollableHeroEventRegionCell::Bind(engine::Binding& bind) {
  TempleRegionDifficultySelectorCell::Bind(bind);
  bind("heroButton", heroButton, engine::Need::Optional);
  bind("heroViewer", heroViewer_, engine::Need::Optional);
  bind("shardCell", shardCell, engine::Need::Optional);
}

void ScrollableHeroEventRegionCell::OnCreated() {
  TempleRegionDifficultySelectorCell::OnCreated();
  if (!heroButton) return;
  heroButton->SetEnabled(engine::Templates::Has("HeroCollectionHeroInfo"));  // otherwise it is only a picture
  heroButton->onClick.Add([this] {
    const std::string hero = ScheduleOf(regionKey_).GetOr("awardedHeroXML", "");
    if (!hero.empty()) PresentHeroCollectionDialogForCharacter(Character::FromHeroKey(hero));
  });
}

void ScrollableHeroEventRegionCell::SetRegion(const HeroEventRegion& region, int index) {
  // Later regions are for strong players: all of their nodes are ranks.
  if (index > 2)
    SetNodeVisSprites(0, 1);
  else
    SetNodeVisSprites(6, 2);
  SetTemple(region.regionKey);
  ShowShards(region, index);
}

void ScrollableHeroEventRegionCell::ShowShards(const HeroEventRegion& region, int index) const {
  if (!shardCell) return;
  const Row schedule = ScheduleOf(region.regionKey);
  const std::string tier = "shard_hero_vault_tier_" + std::to_string(index + 1);
  const std::string shard = region.isVaultEvent() ? tier : schedule.GetOr("awardedHeroShard", "");
  SafeSetActive(shardCell, !shard.empty());
  if (region.isVaultEvent())
    shardCell->SetUp(shard, {}, "summon_" + tier);
  else if (!shard.empty())
    shardCell->SetUp(shard, schedule.GetOr("optionalShardIcon", ""), {});
}

std::string ScrollableHeroEventRegionCell::LockedText() const {
  const HeroRequirements wanted(ScheduleOf(regionKey_).GetOr("requiredHeroes", ""));
  const bool isMet =
      !wanted.HasRequirements() || wanted.HasMetRequirements(LocalPlayer().getAllHeroes(), BusyContext::None);
  return isMet ? std::string() : Localized("hero_event_heroes_error");
}

void ScrollableHeroEventRegionCell::SetView() {
  TempleRegionDifficultySelectorCell::SetView();
  const Row schedule = ScheduleOf(regionKey_);
  const HeroRequirements wanted(schedule.GetOr("requiredHeroes", ""));
  const std::string ownText = schedule.GetOr("requiredHeroesString", "");
  std::string text;
  if (wanted.HasRequirements())
    text = (ownText.empty() ? wanted.BuildHeroRegionCellRequirementsList() : Localized(ownText)) + '\n';
  const std::string summon = schedule.GetOr("awardedHeroSummonText", "");
  if (!summon.empty()) text += Localized(summon);
  NullSafeSetText(dropsText, text);

  const std::string icon = schedule.GetOr("awardedHeroIcon", "");
  if (!icon.empty()) SafeSetSpriteAsync(templeImage, "atlas-avatars", icon, {.hidePreviousSpriteWhenLoading = true});
  const std::string hero = schedule.GetOr("awardedHeroXML", "");
  const bool isThere = heroViewer_ && (heroViewer_->LoadedHero() || heroViewer_->IsLoadingHero());
  if (heroViewer_ && (std::exchange(shownHero_, hero) != hero || !isThere))
    heroViewer_->SetHero(hero.empty() ? nullptr : Character::FromHeroKey(hero));
  if (unlocked_) NullSafeSetText(statusText, "");  // the screen shows the remaining time
  SafeSetActive(goButton, unlocked_);
  SafeSetActive(leftButton, unlocked_);
  SafeSetActive(rightButton, unlocked_);
}

void ScrollableHeroEventRegionCell::RefreshStatus() {
  if (templeRegion_) ShowRaid();
}

BasicNodeVis::Setup ScrollableHeroEventRegionCell::SetupOf(std::int32_t floor) const {
  const auto& region = dynamic_cast<const HeroEventRegion&>(*templeRegion_);
  const bool isVault = region.isVaultEvent();
  return {.region = templeRegion_,
          .node = region.GetNodeDataAtIndex(floor),
          .unlocked = floor <= region.highestNode,
          .attempted = true,
          .isRaidable = floor < region.highestNode,
          .missionType = isVault ? MissionType::HeroVaultBattle : MissionType::HeroEventBattle,
          .currencyKey = isVault ? "hero_vault_energy" : "hero_event_energy"};
}

std::int32_t ScrollableHeroEventRegionCell::LastAttempted() const {
  const auto region = std::dynamic_pointer_cast<HeroEventRegion>(templeRegion_);
  return region ? region->lastAttemptedNodeIndex : 0;
}

}  // namespace corvane
