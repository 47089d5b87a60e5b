#include "features/arena/ArenaRaidScreenController.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "features/raids/QxArenaRaidTask.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"

namespace corvane {

// --- cells ---

void ArenaRaidScrollViewContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  RaidScrollViewContentCell::Bind(bind);
  bind("opponent", opponent_);
  bind("opponentContainer", opponentContainer_, Optional);
  bind("opponentCharacters", opponentCharacters_, Optional);
  bind("victory", victory_, Optional);
}

void ArenaRaidScrollViewContentCell::SetOpponent(const QxPVP_ArenaOpponent& opponent) {
  opponent_->setPlayer(&opponent.player);
  for (std::size_t i = 0; i < opponentCharacters_.size(); ++i) {
    const auto& team = opponent.team.heroes;
    const auto hero = i < team.size() ? GlobalDataCache::characterFromPlatformItem(team[i], false) : nullptr;
    SafeSetActive(opponentCharacters_[i], hero != nullptr);
    if (hero) opponentCharacters_[i]->setCharacter(hero);
  }
}

void ArenaRaidScrollViewContentCell::Refresh() {
  RaidScrollViewContentCell::Refresh();
  const QxRaidTask::Segment* battle = Segment();
  if (!battle) return;
  const bool isOver = Status() == RaidSegmentStatus::RAIDED;
  SafeSetActive(opponent_, isOver);
  SafeSetActive(opponentContainer_, isOver);
  SafeSetActive(victory_, isOver && battle->result == QxMission_MissionResult::Victory);
}

// --- screen ---

void ArenaRaidScreenController::Bind(engine::Binding& bind) {
  RaidScreenController::Bind(bind);
  engine::Ref<ScrollViewContentController> segments;
  bind.List("segments", segments).Cells<ArenaRaidScrollViewContentCell>(this);
}

void ArenaRaidScreenController::ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) {
  RaidScreenController::ConfigureCellForIndex(cell, index);
  const auto* raid = dynamic_cast<const QxArenaRaidTask*>(Raid().get());
  if (raid && !raid->GetOpponents().empty())
    dynamic_cast<ArenaRaidScrollViewContentCell&>(cell).SetOpponent(raid->OpponentOf(static_cast<std::size_t>(index)));
}

void ArenaRaidScreenController::SetUpHeros(bool showResults) {
  RaidScreenController::SetUpHeros(showResults);
  std::vector<std::shared_ptr<Character>> known;
  if (Raid()->GetParticipantHeroes(known)) return;
  QxPVP_GetPVPTeamRequest request;
  request.teamType = QxPVP_TeamType::AREA_OFFENSE;
  request.playerID = LocalPlayer().KesplayerGukey().ToString();
  const auto show = [this, showResults, raid = Raid()](ResponseResult, const auto* response) {
    if (!response || !response->success || response->team.heroes.empty() || raid != Raid()) return;
    std::vector<std::shared_ptr<Character>> heroes;
    for (const QxItem_PlatformHeroItem& record : response->team.heroes)
      if (auto hero = GlobalDataCache::characterFromPlatformItem(record, false)) heroes.push_back(std::move(hero));
    ShowHeroes(heroes, showResults);
  };
  AskAcrossReconnects(*this, std::move(request), {}, show);
}

}  // namespace corvane
