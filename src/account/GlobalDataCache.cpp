#include "account/GlobalDataCache.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <unordered_map>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/guild.h"
#include "protocol/hero.h"
#include "protocol/pvp.h"

namespace corvane {
namespace {

template <class T>
using Results = std::vector<const T*>;
template <class T>
using ByID = std::map<std::string, T, std::less<>>;

/// Requested players and the callback.
struct PlayerQuestion {
  std::vector<std::string> asked;
  std::vector<std::string> needed;  // ids that must be loaded
  GlobalDataCache::PlayerSummaryCallback callback;
};

/// Owns the running requests. They end at the logout. Otherwise a lost answer could open a duel after the next login.
struct Requests : Tracked {};

struct Cache {
  ByID<QxAccount_PlayerSummary> players;
  ByID<QxGuild_Summary> guilds;
  ByID<QxPVP_PlayerFullTeam> duelingTeams;
  std::unordered_map<QxGukey, std::shared_ptr<Character>> heroes;
  struct ShownHero {
    QxItem_PlatformHeroItem record;
    std::shared_ptr<Character> hero;
  };
  std::unordered_map<QxGukey, ShownHero> shownHeroes;

  std::optional<Requests> requests{std::in_place};
  std::vector<PlayerQuestion> playerQuestions;
  engine::RoutineHandle playerRoutine;
  std::map<std::string, engine::Answer<bool>> guildsOnTheirWay;  // true if the server answered
};
Cache& Its() {
  static Cache cache;
  return cache;
}

template <class T>
const T* Find(const ByID<T>& known, std::string_view id) {
  const auto found = known.find(id);
  return found == known.end() ? nullptr : &found->second;
}
template <class T>
Results<T> FindAll(const ByID<T>& known, const std::vector<std::string>& ids) {
  Results<T> results;
  for (const std::string& id : ids) results.push_back(Find(known, id));
  return results;
}

bool IsPlayerID(std::string_view id) { return QxGukey::IsGukey(id) && !QxGukey(id).IsEmpty(); }

/// Loads the players, then calls back for all requests.
engine::Routine Fetch(std::vector<PlayerQuestion> questions, TapShieldType shield) {
  std::set<std::string> needed;
  for (const PlayerQuestion& question : questions) needed.insert(question.needed.begin(), question.needed.end());
  QxAccount_GetPlayerSummaryRequest request;
  request.playerIDs.assign(needed.begin(), needed.end());
  const RequestOptions options{.shield = shield};
  const auto reply = co_await AskAcrossReconnects(std::move(request), options);
  const bool success = reply && reply->success;
  if (success)
    for (QxAccount_PlayerSummary& summary : reply->summaries) GlobalDataCache::addPlayerSummary(std::move(summary));
  for (const PlayerQuestion& question : questions)
    if (question.callback)
      Logger::Guard([&] {
        question.callback(success,
                          success ? FindAll(Its().players, question.asked) : Results<QxAccount_PlayerSummary>());
      });
}

/// Lists request players row by row, so combine the requests of a few frames.
engine::Routine FetchTogether() {
  while (!Its().playerQuestions.empty()) {
    for (int frame = 0; frame < 5; ++frame) co_await engine::EndOfFrame();
    co_await Fetch(std::exchange(Its().playerQuestions, {}), TapShieldType::None);
  }
}

/// Requests only guilds that are not being loaded.
engine::Routine AskForGuilds(std::vector<std::string> ids, GlobalDataCache::GuildSummaryCallback callback,
                             TapShieldType shield) {
  std::vector<engine::Answer<bool>> answers;
  QxGuild_GetGuildSummaryRequest request;
  engine::Answer<bool> ours;
  for (const std::string& id : ids) {
    if (id.empty() || Find(Its().guilds, id)) continue;
    const auto [onItsWay, isNew] = Its().guildsOnTheirWay.try_emplace(id, ours);
    answers.push_back(onItsWay->second);
    if (isNew) request.guildGukeys.push_back(id);
  }
  if (!request.guildGukeys.empty()) {
    const std::vector<std::string> asked = request.guildGukeys;
    const RequestOptions options{.shield = shield};
    const auto reply = co_await AskAcrossReconnects(std::move(request), options);
    for (const std::string& id : asked) Its().guildsOnTheirWay.erase(id);
    const bool success = reply && reply->success;
    if (success)
      for (QxGuild_Summary& summary : reply->guilds) GlobalDataCache::addGuildSummary(std::move(summary));
    ours.Set(success);
  }
  bool success = true;
  for (const auto& answer : answers) success = co_await answer.Arrived() && success;
  if (callback) callback(success, success ? FindAll(Its().guilds, ids) : Results<QxGuild_Summary>());
}

engine::Routine AskForDuelingTeams(std::vector<std::string> ids, GlobalDataCache::PlayerDuelingTeamCallback callback,
                                   TapShieldType shield) {
  QxPVP_GetPVPTeamsRequest request;
  request.teamType = QxPVP_TeamType::FRIENDLY_DUEL;
  std::ranges::copy_if(ids, std::back_inserter(request.playerIDs),
                       [](const std::string& id) { return !Find(Its().duelingTeams, id); });
  bool success = true;
  if (!request.playerIDs.empty()) {
    const RequestOptions options{.shield = shield};
    const auto reply = co_await AskAcrossReconnects(std::move(request), options);
    success = reply && reply->success;
    if (success)
      for (QxPVP_PlayerFullTeam& team : reply->playerTeams) {
        std::string id = team.playerID;
        Its().duelingTeams.insert_or_assign(std::move(id), std::move(team));
      }
  }
  if (callback) callback(success, FindAll(Its().duelingTeams, ids));
}

}  // namespace

void GlobalDataCache::getPlayerData(const std::vector<std::string>& playerIDs, PlayerSummaryCallback callback,
                                    TapShieldType shield, bool forceRefresh) {
  std::vector<std::string> needed = playerIDs;
  if (!forceRefresh) std::erase_if(needed, [](const std::string& id) { return Find(Its().players, id) != nullptr; });
  const bool knowsAll = needed.empty();
  std::erase_if(needed, [](const std::string& id) {
    if (IsPlayerID(id)) return false;
    Logger::Warning("Requesting bad player id, either blank or zeros", Logger::LocalAndRemote);
    return true;
  });
  if (needed.empty()) {
    if (callback)
      callback(knowsAll, knowsAll ? GetCachedPlayerSummaries(playerIDs) : Results<QxAccount_PlayerSummary>());
    return;
  }

  std::vector<PlayerQuestion> questions;
  std::vector<PlayerQuestion>& waiting = shield == TapShieldType::None ? Its().playerQuestions : questions;
  waiting.push_back({playerIDs, std::move(needed), std::move(callback)});
  if (shield != TapShieldType::None)
    engine::Run(Fetch(std::move(questions), shield), &*Its().requests);
  else if (!Its().playerRoutine.Running())
    Its().playerRoutine = engine::Run(FetchTogether(), &*Its().requests);
}

const QxAccount_PlayerSummary* GlobalDataCache::getPlayerData(std::string_view playerID) {
  return Find(Its().players, playerID);
}

std::vector<const QxAccount_PlayerSummary*> GlobalDataCache::GetCachedPlayerSummaries(
    const std::vector<std::string>& playerIDs) {
  return FindAll(Its().players, playerIDs);
}

void GlobalDataCache::addPlayerSummary(QxAccount_PlayerSummary summary) {
  std::string id = summary.playerID;
  Its().players.insert_or_assign(std::move(id), std::move(summary));
}

void GlobalDataCache::removePlayerSummary(std::string_view playerID) {
  const auto found = Its().players.find(playerID);
  if (found != Its().players.end()) Its().players.erase(found);
}

void GlobalDataCache::UpdateSummaryOf(const ClientAccountData& player) {
  const auto own = Its().players.find(player.KesplayerGukey().ToString());
  if (own == Its().players.end()) return;
  own->second.accountName = player.AccountName();
  own->second.accountEmblemID = player.AccountEmblemID;
  own->second.accountXP = player.AccountXP();
  own->second.vipXP = player.AccountVIPXP();
}

// --- guilds ---

void GlobalDataCache::getGuildData(const std::vector<std::string>& guildIDs, GuildSummaryCallback callback,
                                   TapShieldType shield) {
  engine::Run(AskForGuilds(guildIDs, std::move(callback), shield), &*Its().requests);
}

const QxGuild_Summary* GlobalDataCache::getGuildData(std::string_view guildID) { return Find(Its().guilds, guildID); }

void GlobalDataCache::addGuildSummary(QxGuild_Summary summary) {
  std::string id = summary.guildID.ToString();
  Its().guilds.insert_or_assign(std::move(id), std::move(summary));
}

// --- duels ---

void GlobalDataCache::getPlayerDuelingTeamData(const std::vector<std::string>& playerIDs,
                                               PlayerDuelingTeamCallback callback, TapShieldType shield) {
  engine::Run(AskForDuelingTeams(playerIDs, std::move(callback), shield), &*Its().requests);
}

void GlobalDataCache::clearDuelingTeamCacheForPlayer(std::string_view playerID) {
  const auto found = Its().duelingTeams.find(playerID);
  if (found != Its().duelingTeams.end()) Its().duelingTeams.erase(found);
}

// --- heroes ---

std::shared_ptr<Character> GlobalDataCache::getCharacterForKey(const QxGukey& heroID) {
  if (auto own = LocalPlayer().getHeroByID(heroID)) return own;
  const auto found = Its().heroes.find(heroID);
  return found == Its().heroes.end() ? nullptr : found->second;
}

void GlobalDataCache::addCharacterData(std::shared_ptr<Character> hero) {
  const QxGukey id = hero->uniqueID;
  Its().heroes[id] = std::move(hero);
}

std::shared_ptr<Character> GlobalDataCache::CharacterOf(const QxItem_PlatformHeroItem& item) {
  const auto [known, isNew] = Its().shownHeroes.try_emplace(item.hero.uniqueID);
  if (isNew || !(known->second.record == item)) known->second = {item, characterFromPlatformItem(item, false)};
  return known->second.hero;
}

void GlobalDataCache::ClearCache() {
  Its().players.clear();
  Its().guilds.clear();
  Its().duelingTeams.clear();
  Its().heroes.clear();
  Its().shownHeroes.clear();
  Its().requests.emplace();
  Its().playerRoutine.Stop();  // the next login may ask for players before this step ends
  Its().playerQuestions.clear();
  Its().guildsOnTheirWay.clear();
}

}  // namespace corvane
