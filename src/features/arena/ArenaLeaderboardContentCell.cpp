#include "features/arena/ArenaLeaderboardContentCell.h"

#include "account/AskAgain.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/hero.h"
#include "protocol/leaderboard.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// --- heroes ---

void ArenaTeamCharacterPortraitContainer::Setup(const std::string& playerId, std::int32_t teamIdx) {
  fullCharacter_ = nullptr;  // the player may have another team now
  playerId_ = playerId;
  teamIdx_ = teamIdx;
}

void ArenaTeamCharacterPortraitContainer::OnLongPress() {
  if (!longPressEnabled || playerId_.empty()) return;
  if (fullCharacter_) return PresentCharacterSummaryDialogForCharacter(fullCharacter_);
  QxAccount_GetPlayerArenaTeamMemberRequest request;
  request.playerID = playerId_;
  request.teamMemberIndex = teamIdx_;
  const auto show = [this, id = playerId_, index = teamIdx_](ResponseResult, const auto* response) {
    if (!response || !response->success || id != playerId_ || index != teamIdx_) return;
    fullCharacter_ = GlobalDataCache::characterFromPlatformItem(response->memberInfo, false);
    PresentCharacterSummaryDialogForCharacter(fullCharacter_);
  };
  AskAcrossReconnects(*this, std::move(request), {}, show);
}

// --- ranks ---

void ArenaLeaderboardContentCell::Bind(engine::Binding& bind) {
  GenericEventLeaderboardContentCell::Bind(bind);
  bind("trophyCountText", trophyCountText_);
  bind("characters", characters_, engine::Need::Optional);
}

void ArenaLeaderboardContentCell::OnCreated() {
  GenericEventLeaderboardContentCell::OnCreated();
  SetSelectable(false);
}

void ArenaLeaderboardContentCell::setPlayer(const QxLeaderboardRank& rank) {
  configureForPlayer(rank, "arena_trophies");
  NullSafeSetTextFromLoc(trophyCountText_, "arena_trophies", {rank.score});
  if (std::exchange(playerID_, rank.entityID) != rank.entityID)
    for (const auto& portrait : characters_) SafeSetActive(portrait, false);
  const auto show = [this, id = playerID_](bool success, const auto&) {
    if (success && id == playerID_) ShowTeam(id);
  };
  GlobalDataCache::getPlayerData({playerID_}, Bound(this, show), TapShieldType::None);
}

void ArenaLeaderboardContentCell::ShowTeam(const std::string& playerID) {
  const QxAccount_PlayerSummary* player = GlobalDataCache::getPlayerData(playerID);
  for (std::size_t i = 0; i < characters_.size(); ++i) {
    std::shared_ptr<Character> hero;
    if (player && i < player->lastArenaTeam.size()) {
      const QxAccount_ArenaHeroSummary& its = player->lastArenaTeam[i];
      QxItem_HeroItem record;
      record.heroKey = its.heroKey;
      record.stars = its.stars;
      record.xp = its.xp;
      record.isAscended = its.isAscended;
      record.rank = its.rank;
      hero = Character::fromInventoryItem(record);
    }
    SafeSetActive(characters_[i], hero != nullptr);
    if (!hero) continue;
    characters_[i]->Setup(playerID, static_cast<std::int32_t>(i));
    characters_[i]->setCharacter(hero);
  }
}

}  // namespace corvane
