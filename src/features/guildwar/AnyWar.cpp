/*
 * Holds the state of a guild war: its phases, the guilds with their ranks, the player's artifact
 * points, the map of territories and the items in use. Phases are worked out from the client's
 * clock at each call, so answers can change without new data. Guilds stay in the order they were
 * given, since a guild's index decides its frame and its home, while ranks live in a separate
 * sorted list. The map is built from table rows, and lookups of unknown territories give a shared
 * default place.
 */
#include "features/guildwar/AnyWar.h"

#include <algorithm>
#include <limits>

#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"

namespace corvane {

// --- phases ---

bool WarTimes::inProgress() const {
  // The clock is read once so that both comparisons use the same moment.
  const DateTime now = ClientTime::CurrentTime();
  return now > startTime && now < endTime;
}
// Tests just the end of the phase, so it is also true before the war starts, when the difference
// is negative.
bool WarTimes::inPrepPhase() const {
  return ClientTime::CurrentTime() - startTime < TimeSpan::FromMinutes(prepTimeInMins);
}
// For a war from 10:00 to 20:00 with 60 minutes of preparation and 30 at the end, this is true
// between 11:00 and 19:30, both excluded.
bool WarTimes::inBattlePhase() const {
  const DateTime now = ClientTime::CurrentTime();
  return now - startTime > TimeSpan::FromMinutes(prepTimeInMins) &&
         endTime - now > TimeSpan::FromMinutes(postTimeInMins);
}
// Stays true after the war has ended, as the remaining time is then negative.
bool WarTimes::inPostPhase() const {
  return endTime - ClientTime::CurrentTime() < TimeSpan::FromMinutes(postTimeInMins);
}
bool WarTimes::hasEnded() const { return ClientTime::CurrentTime() > endTime; }

// Without a defined maximum the limit is the largest integer, which keeps the progress close to 0.
GuildWarPlayerData::GuildWarPlayerData()
    : TotalMaxArtifactPoints(GameData::Current().gameDefs.GetOr("guild_war_free_artifact_points_max",
                                                                std::numeric_limits<std::int32_t>::max())) {}

float GuildWarPlayerData::GetFreeArtifactProgress() const {
  // The lower limit of 1 prevents a division by zero.
  return static_cast<float>(FreeArtifactPoints) / static_cast<float>(std::max(TotalMaxArtifactPoints, 1));
}

// --- guilds ---

void AnyWar::SetGuilds(const std::vector<QxGuildWar_GuildInfo>& guilds) {
  guilds_ = guilds;
  scoresByRank_.clear();
  for (const QxGuildWar_GuildInfo& guild : guilds) scoresByRank_.push_back({0, guild.score, guild.guildID});
  // Highest score first. The sort is stable, so guilds with equal scores keep their given order
  // but still get different ranks: scores 5, 9, 5 become ranks 2, 1, 3.
  std::ranges::stable_sort(scoresByRank_, std::greater(), &RankedScore::score);
  std::int32_t rank = 0;
  for (RankedScore& score : scoresByRank_) score.rank = ++rank;
}

void AnyWar::SetPlayers(const std::vector<QxGuildWar_PlayerInfo>& players, const QxGukey& self) {
  const auto its = std::ranges::find(players, self, &QxGuildWar_PlayerInfo::playerID);
  // If the player isn't in the list, the earlier points are kept.
  if (its != players.end()) playerData.FreeArtifactPoints = its->freeArtifactPoints;
}

// The pointer leads into `guilds_`, so it must not be kept across a call of SetGuilds.
const QxGuildWar_GuildInfo* AnyWar::getGuildInfo(const QxGukey& guildID) const {
  const auto guild = std::ranges::find(guilds_, guildID, &QxGuildWar_GuildInfo::guildID);
  return guild == guilds_.end() ? nullptr : &*guild;
}

std::int32_t AnyWar::getIndexForGuild(const QxGukey& guildID) const {
  const QxGuildWar_GuildInfo* guild = getGuildInfo(guildID);
  return guild ? static_cast<std::int32_t>(guild - guilds_.data()) : -1;
}

std::string AnyWar::getSpriteFrameNameForGuild(const QxGukey& guildID) const {
  const std::int32_t index = getIndexForGuild(guildID);
  // The third frame also serves guilds that are not in the war, whose index is -1.
  return index == 0 ? "framered" : index == 1 ? "frameblue" : "frameyellow";
}

// --- layout of the board ---

void AnyWar::SetPlan(const Rows& territories) {
  const auto connect = [this](const std::string& from, const std::string& to) {
    // Creates the place if its own row hasn't been read yet; that row fills in the rest later. The
    // count keeps a neighbour from being entered twice when both rows name each other.
    auto& neighbours = plan_[from].neighbours;
    if (std::ranges::count(neighbours, to) == 0) neighbours.push_back(to);
  };
  for (const Row row : territories) {
    const std::string id = row.GetOr("mapPositionID", "");
    Place& place = plan_[id];
    place.name = row.GetOr("name", "No Name");
    place.canFortify = row.GetOr("canFortify", true);
    place.home = row.GetOr("guildHomeIndex", 0);
    const std::string connections = row.GetOr("connectsTo", "");
    for (const std::string_view name : Split(connections, ',')) {
      // An empty name would otherwise add a place with an empty ID to the map.
      if (name.empty()) continue;
      const std::string neighbour(name);
      connect(id, neighbour);
      connect(neighbour, id);  // one of the two may name only the other
    }
  }
}

const AnyWar::Place& AnyWar::PlaceOf(std::string_view territoryID) const {
  // Static, because callers such as getAdjacencyListForTerritory pass on references into it.
  static const Place unknown;
  const auto place = plan_.find(territoryID);
  return place == plan_.end() ? unknown : place->second;
}

const std::vector<std::string>& AnyWar::getAdjacencyListForTerritory(std::string_view territoryID) const {
  return PlaceOf(territoryID).neighbours;
}
std::string AnyWar::getUnlocalizedNameForTerritory(std::string_view territoryID) const {
  return PlaceOf(territoryID).name;
}
std::string AnyWar::getNameForTerritory(std::string_view territoryID) const {
  const std::string& name = PlaceOf(territoryID).name;
  return name.empty() ? name : Localized(name);
}
bool AnyWar::canFortTerritory(std::string_view territoryID) const { return PlaceOf(territoryID).canFortify; }

bool AnyWar::IsHomeOf(const QxGukey& guildID, std::string_view territoryID) const {
  const std::int32_t index = getIndexForGuild(guildID);
  // Homes count from 1 and indices from 0, so the guild at index 0 owns the places with home 1.
  // The check for a negative index matters: for an unknown guild, -1 + 1 would match the places
  // with home 0, which is the default.
  return index >= 0 && PlaceOf(territoryID).home == index + 1;
}

// --- busy heroes and airships ---

bool AnyWar::IsItemOccupied(const QxGukey& id) const {
  // Items become free as soon as the last phase begins, although their IDs are still stored.
  return !times.inPostPhase() && std::ranges::count(occupiedIDs_, id) > 0;
}
std::vector<QxGukey> AnyWar::GetOccupiedItemIDs() const {
  return times.inPostPhase() ? std::vector<QxGukey>() : occupiedIDs_;
}

}  // namespace corvane
