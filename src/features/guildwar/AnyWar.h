#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"
#include "protocol/guildwar.h"

namespace corvane {

class Rows;

/// Start, end and phases of a war, by the server's clock.
struct WarTimes {
  WarTimes() = default;
  /// Takes the times from a message that describes the whole war.
  template <class State>
  explicit WarTimes(const State& state)
      : startTime(state.startTime),
        endTime(state.endTime),
        doubleBannerTimeInMins(state.doubleBannerTimeInMins),
        postTimeInMins(state.postTimeInMins),
        prepTimeInMins(state.prepTimeInMins) {}

  bool inProgress() const;
  bool inPrepPhase() const;  ///< also before the start
  bool inBattlePhase() const;
  bool inPostPhase() const;  ///< also after the end
  bool hasEnded() const;
  DateTime GetPrepPhaseEnd() const { return startTime + TimeSpan::FromMinutes(prepTimeInMins); }
  DateTime GetPostPhaseStart() const { return endTime - TimeSpan::FromMinutes(postTimeInMins); }
  DateTime GetDoubleBannerStart() const { return GetPostPhaseStart() - TimeSpan::FromMinutes(doubleBannerTimeInMins); }

  DateTime startTime, endTime;
  std::int32_t doubleBannerTimeInMins = 0, postTimeInMins = 0, prepTimeInMins = 0;
};

/// The player's progress towards a free artifact core.
struct GuildWarPlayerData {
  GuildWarPlayerData();
  float GetFreeArtifactProgress() const;
  bool CanClaimFreeArtifactCore() const { return FreeArtifactPoints >= TotalMaxArtifactPoints; }

  std::int32_t FreeArtifactPoints = 0;
  std::int32_t TotalMaxArtifactPoints;  ///< points needed for one core
};

/// Phases, guilds and board layout, which both kinds of guild war share.
class AnyWar {
 public:
  struct RankedScore {
    std::int32_t rank;  ///< from 1
    std::int32_t score;
    QxGukey guildID;
  };

  WarTimes times;
  GuildWarPlayerData playerData;
  std::vector<QxGuildWar_DefenseEvent> events;    ///< attacks on the player's nodes that the player has not seen
  std::vector<QxGuildWar_ToastMessage> messages;  ///< other notices that the player has not seen

  // --- guilds: null or index -1 if the guild does not take part ---
  const std::vector<QxGuildWar_GuildInfo>& getGuilds() const { return guilds_; }
  const QxGuildWar_GuildInfo* getGuildInfo(const QxGukey& guildID) const;
  std::int32_t getIndexForGuild(const QxGukey& guildID) const;  ///< from 0, in the order of the war
  std::string getSpriteFrameNameForGuild(const QxGukey& guildID) const;
  const std::vector<RankedScore>& scoresByRank() const { return scoresByRank_; }  ///< best first

  // --- layout of the board: unknown territories have no name and no neighbours ---
  const std::vector<std::string>& getAdjacencyListForTerritory(std::string_view territoryID) const;
  std::string getNameForTerritory(std::string_view territoryID) const;
  std::string getUnlocalizedNameForTerritory(std::string_view territoryID) const;
  bool canFortTerritory(std::string_view territoryID) const;
  bool IsHomeOf(const QxGukey& guildID, std::string_view territoryID) const;

  // --- heroes and airships that the war keeps busy; all are free once the post phase begins ---
  void SetOccupiedIDs(std::vector<QxGukey> ids) { occupiedIDs_ = std::move(ids); }
  bool IsItemOccupied(const QxGukey& id) const;
  std::vector<QxGukey> GetOccupiedItemIDs() const;

 protected:
  void SetPlan(const Rows& territories);
  void SetGuilds(const std::vector<QxGuildWar_GuildInfo>& guilds);
  void SetPlayers(const std::vector<QxGuildWar_PlayerInfo>& players, const QxGukey& self);

 private:
  struct Place {
    std::string name;
    std::vector<std::string> neighbours;
    std::int32_t home = 0;  // number of the guild that has its home here, from 1
    bool canFortify = true;
  };
  const Place& PlaceOf(std::string_view territoryID) const;

  std::map<std::string, Place, std::less<>> plan_;
  std::vector<QxGuildWar_GuildInfo> guilds_;
  std::vector<RankedScore> scoresByRank_;
  std::vector<QxGukey> occupiedIDs_;
};

}  // namespace corvane
