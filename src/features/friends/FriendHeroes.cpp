#include <algorithm>

#include "account/GlobalDataCache.h"
#include "battle/flow/MissionType.h"
#include "battle/units/Character.h"
#include "features/friends/FriendsManager.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "ui/StoryProgress.h"

namespace corvane {

const std::vector<FriendsManager::RepresentativeHeroInfo>& FriendsManager::GetFriendsRepresentativeHeroes() const {
  if (std::exchange(hasMadeHeroes_, true)) return representativeHeroes_;
  for (const QxFriends_FriendInfo& its : friends_) {
    auto hero = GlobalDataCache::characterFromPlatformItem(its.platformHero, false);
    if (!hero) continue;  // this friend lends no hero
    hero->teamType = TeamType::Ally;
    representativeHeroes_.push_back({std::move(hero), its.accountSummary.playerID});
  }
  return representativeHeroes_;
}

std::vector<FriendsManager::RepresentativeHeroInfo> FriendsManager::GetFriendsUseableRepresentativeHeroes() const {
  std::vector<RepresentativeHeroInfo> heroes = GetFriendsRepresentativeHeroes();
  std::erase_if(heroes, [this](const auto& lent) { return heroesUsed_.Has(lent.playerID); });
  return heroes;
}

std::vector<QxGukey> FriendsManager::GetFriendsUsedRepresentativeHeroes() const {
  const bool areAllUsed = GetHeroesUsed() >= maxHeroesUsage_;
  std::vector<QxGukey> ids;
  for (const RepresentativeHeroInfo& lent : GetFriendsRepresentativeHeroes())
    if (areAllUsed || heroesUsed_.Has(lent.playerID)) ids.push_back(lent.hero->uniqueID);
  return ids;
}

std::int32_t FriendsManager::GetHeroesUsed() const { return static_cast<std::int32_t>(heroesUsed_.Count()); }

const FriendsManager::RepresentativeHeroInfo* FriendsManager::FindLent(const QxGukey& heroID) const {
  const auto& heroes = GetFriendsRepresentativeHeroes();
  const auto found = std::ranges::find(heroes, heroID, [](const auto& lent) { return lent.hero->uniqueID; });
  return found == heroes.end() ? nullptr : &*found;
}

std::shared_ptr<Character> FriendsManager::GetFriendHeroForHeroID(const QxGukey& heroID) const {
  const RepresentativeHeroInfo* lent = FindLent(heroID);
  return lent ? lent->hero : nullptr;
}

const QxAccount_PlayerSummary* FriendsManager::GetFriendSummaryForHeroID(const QxGukey& heroID) const {
  const RepresentativeHeroInfo* lent = FindLent(heroID);
  if (!lent) return nullptr;
  const auto found =
      std::ranges::find(friends_, lent->playerID, [](const auto& its) { return its.accountSummary.playerID; });
  return found == friends_.end() ? nullptr : &found->accountSummary;
}

bool FriendsManager::CanUseFriendHeroes(MissionType mission) {
  return (mission == MissionType::StoryBattleOrRaid || mission == MissionType::StoryBattle) &&
         StoryProgress::OpenedBy("mission_launch_friends_tab_unlock");
}

DateTime FriendsManager::GetNextReset() {
  const JsonObject& defs = GameData::Current().gameDefs;
  const DateTime now = ClientTime::CurrentTime();
  const DateTime reset = now.Date() + TimeSpan::FromHours(defs.GetOr("friends_reset_hour", 0)) +
                         TimeSpan::FromMinutes(defs.GetOr("friends_reset_minutes", 0));
  return reset < now ? reset + TimeSpan::FromDays(1) : reset;
}

}  // namespace corvane
