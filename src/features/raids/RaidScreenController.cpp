/*
 * Lets the player page through a list of raids and stop, speed up or collect the one shown.
 * ShowRaidsOf opens the dialog and Initialize fills it; ShowRaid(index) makes one raid current in
 * raid_ and listens for its end. Collecting goes through EndRaid of the base class to DoEndRaid.
 * When the raid reports its end, OnEndRaid removes it and shows a neighbour or closes the dialog.
 * raid_ is null once the list is empty, so code that can run then has to check it.
 */
#include "features/raids/RaidScreenController.h"

#include <set>

#include "account/AccountCurrencyData.h"
#include "account/ClientAccountData.h"
#include "account/items/InventoryItem.h"
#include "battle/flow/BattleDetailTracker.h"
#include "battle/units/Character.h"
#include "battleview/hud/CombatStatsController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildConquestViews.h"
#include "features/heroes/events.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/RewardWindowCharacterPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Returns the total experience of a hero as one reward.
QxReward_RewardDefinition SumOf(const QxRaidTask& raid, const QxGukey& heroID) {
  QxReward_RewardDefinition sum;
  // A hero can be listed in the rewards of several battles. The sets let each ID into the sum
  // once, in the order of first appearance.
  std::set<std::pair<std::uint64_t, std::uint64_t>> taught, ranked;
  for (const QxReward_RewardDefinition& rewards : raid.TotalRewardsAquiredThusFar(heroID)) {
    sum.heroXPReward = SaturatingAdd(sum.heroXPReward, rewards.heroXPReward);
    sum.rankXPReward = SaturatingAdd(sum.rankXPReward, rewards.rankXPReward);
    for (const QxGukey& id : QxRewardDefinitionExtensions::AllXpUpdatedHeroIDs(rewards))
      if (taught.insert({id.c0, id.c1}).second) sum.heroXpUpdatedHeroIDs.push_back(id);
    for (const QxGukey& id : rewards.rankXpUpdatedHeroIDs)
      if (ranked.insert({id.c0, id.c1}).second) sum.rankXpUpdatedHeroIDs.push_back(id);
  }
  return sum;
}

/// Reports heroes with all stars who have reached their maximum level in this raid.
void TellWhoIsGrown(const QxRaidTask& raid) {
  const auto& participants = raid.GetParticipants();
  // The two lists are matched by index, so the loop ends with the shorter one.
  for (std::size_t i = 0; i < participants.size() && i < raid.heroStartXPs().size(); ++i) {
    if (!LocalPlayer().checkHeroIDExists(participants[i])) continue;
    const auto hero = LocalPlayer().getHeroByID(participants[i], true);
    const std::int64_t before = raid.heroStartXPs()[i], after = before + raid.TotalHeroXpAquired(participants[i]);
    // Only a hero who crosses the limit in this raid counts: below the maximum level at the
    // starting experience, and at it with the raid's experience added.
    if (hero && hero->isMaxStar() && !hero->isLevelMaxLevel(hero->GetLevelForXp(before)) &&
        hero->isLevelMaxLevel(hero->GetLevelForXp(after)))
      EventManager::Fire(HeroNews(HeroNews::Kind::ReachedMaxLevel, hero));
  }
}

}  // namespace

void RaidScreenController::ShowRaidsOf(Raids raids, StartAction startAction, std::size_t start, bool showsConquest) {
  const std::string dialog = raids.empty() ? "Raid" : raids.front()->DialogKey();
  ScreenDirector::Director().PushDialogWithKey(
      dialog, [=](RaidScreenController& screen) { screen.Initialize(raids, start, startAction, showsConquest); });
}

void RaidScreenController::Bind(engine::Binding& bind) {
  RaidBaseScreenController::Bind(bind);
  bind("averageCombatStatsBtn", averageCombatStatsBtn_, engine::Need::Optional);
  bind("leftRaid", leftRaid_, engine::Need::Optional);
  bind("rightRaid", rightRaid_, engine::Need::Optional);
  bind("guildPanel", guildPanel_, engine::Need::Optional);
}

void RaidScreenController::OnCreated() {
  RaidBaseScreenController::OnCreated();
  if (averageCombatStatsBtn_) averageCombatStatsBtn_->onClick.Add([this] { ShowAverageRaid(); });
  // At index 0 the subtraction wraps round to the largest std::size_t, which ShowRaid rejects as
  // out of range.
  if (leftRaid_) leftRaid_->onClick.Add([this] { ShowRaid(index_ - 1); });
  if (rightRaid_) rightRaid_->onClick.Add([this] { ShowRaid(index_ + 1); });
}

void RaidScreenController::Initialize(Raids raids, std::size_t start, StartAction startAction, bool showsConquest) {
  // A screen opened to stop a raid stays open when its last raid ends, unless the player collects
  // here, as DoEndRaid sets this to true.
  closeOnNoTasksLeft_ = startAction != StartAction::Stop;
  if (raids.empty()) return Logger::Warning("Can not initialize raid screen with 0 raids");
  raids_ = std::move(raids);
  ShowRaid(start);
  SafeSetActive(guildPanel_, showsConquest);
  // raid_ is still null if start was out of range. EndRaid below needs no such check because it
  // cancels the dialog when there is no raid.
  if (startAction == StartAction::Stop && raid_) StopRaid();
  if (startAction == StartAction::SpeedUp && raid_) raid_->SpeedUpRaid();
  if (startAction == StartAction::Complete) EndRaid();
}

void RaidScreenController::ShowRaid(std::size_t index) {
  if (index >= raids_.size()) return;
  index_ = index;
  raid_ = raids_[index];
  // ended_ holds one subscription, so it follows the raid that is shown.
  ended_ = raid_->endRaidDelegate.Add(Bound(this, [this](const QxRaidTask&) { OnEndRaid(); }));
  SafeSetActive(leftRaid_, index > 0);
  SafeSetActive(rightRaid_, index + 1 < raids_.size());
  RaidBaseScreenController::ShowRaid();
}

std::string RaidScreenController::TitleKey() const { return NodeTypeData::Of(raid_->GetNodeKey()).TitleKey; }

void RaidScreenController::ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) {
  cell.SetSegment(raid_, static_cast<std::size_t>(index), OnSellItemInfoUpdated());
}

void RaidScreenController::SetUpHeros(bool showResults) {
  std::vector<std::shared_ptr<Character>> heroes;
  raid_->GetParticipantHeroes(heroes);
  ShowHeroes(heroes, showResults);
}

void RaidScreenController::ShowHeroes(const std::vector<std::shared_ptr<Character>>& heroes, bool showResults) {
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    SafeSetActive(heroContainers_[i], i < heroes.size());
    if (i < heroes.size())
      heroContainers_[i]->setCharacter(heroes[i], SumOf(*raid_, heroes[i]->uniqueID), showResults, false);
  }
}

void RaidScreenController::Refresh() {
  RaidBaseScreenController::Refresh();
  // Runs without a raid too, unlike the base part, so the button goes when the last raid has
  // ended.
  SafeSetActive(averageCombatStatsBtn_, raid_ && raid_->IsComplete());
}

void RaidScreenController::ShowAverageRaid() const {
  if (!raid_) return;  // the last raid has just ended
  std::vector<QxMission_MissionDamageSummary> battles;
  for (const QxRaidTask::Segment& segment : raid_->GetSegments())
    battles.insert(battles.end(), segment.damageSummaries.begin(), segment.damageSummaries.end());
  const auto average = BattleDetailTracker::AverageSummaries(battles);
  if (!average) return;
  ScreenDirector::Director().PushDialogWithKey(
      "CombatStats", [average = *average](CombatStatsController& dialog) { dialog.Init(average); });
}

void RaidScreenController::StopRaid() {
  raid_->StopRaid(TapShieldType::Show, Bound(this, [this] { Refresh(); }));
}

void RaidScreenController::DoEndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) {
  closeOnNoTasksLeft_ = true;  // the player has seen the results
  // Set before the request, because the end of the raid leads to OnEndRaid, which reads and clears
  // it.
  isCollecting_ = true;
  raid_->EndRaid(std::move(sellInfos));
}

void RaidScreenController::OnEndRaid() {
  if (!raid_) return;
  CloseQuestion();
  if (std::exchange(isCollecting_, false)) TellWhoIsGrown(*raid_);  // otherwise another device has told it
  std::erase(raids_, raid_);
  raid_ = nullptr;
  // The next raid moves into the freed place, so the index can stay. With 3 raids, ending the one
  // at 1 shows the former third one, now at 1; ending the one at 2 gives min(2, 1) and shows the
  // new last one.
  if (!raids_.empty())
    ShowRaid(std::min(index_, raids_.size() - 1));
  else if (closeOnNoTasksLeft_)
    Director().Close(*this);
}

}  // namespace corvane
