#include "app/GameAroundBattles.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "features/friends/FriendsManager.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/WorldMap.h"

namespace corvane {

std::int32_t GameAroundBattles::NodeLevel(const MissionInfo& info) {
  const auto* map = Session::Current().HasLocalPlayer() ? LocalPlayer().Find<WorldMap>() : nullptr;
  const auto region = map ? map->GetActiveRegionForID(info.ticket().regionID) : nullptr;
  return region ? region->NodeLevelForNodeKey(info.getNodeKey()) : MissionInfo::noLevel;
}

std::shared_ptr<Character> GameAroundBattles::FriendHero(const QxGukey& heroID) {
  return LocalPlayer().Get<FriendsManager>().GetFriendHeroForHeroID(heroID);
}

float GameAroundBattles::CommanderSkill(const Character& hero, StatType stat) {
  const auto* wallet = Services::Get<CommanderSkillsWalletManager>().GetWalletForOwner(hero.OwnerGukey());
  return wallet ? wallet->GetCombinedCommanderSkillsStat(stat, hero) : 0;
}

void GameAroundBattles::LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) {
  Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(
      player, [onLoaded = std::move(onLoaded)](const auto*) { onLoaded(); });
}

bool GameAroundBattles::IntroTutorialsCompleted() {
  return LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted();
}

std::int32_t GameAroundBattles::PathOfTheAncientsRank() {
  const auto& path = LocalPlayer().Get<PathOfTheAncientsData>();
  return path.IsKnown() ? path.GetCurrentRank() : 0;
}

}  // namespace corvane
