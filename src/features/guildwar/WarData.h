#pragma once

#include "features/guildwar/AnyWar.h"
#include "features/guildwar/Wars.h"

namespace corvane {

/// A war as the server last told it. It owns the records: who needs one for longer keeps its id.
template <class War>
class WarData : public AnyWar {
 public:
  using Territory = typename War::Territory;
  using Node = typename War::Node;

  void setWar(typename War::War war, const WarTimes& when);
  /// Tells of nodes that have changed hands.
  void updateTerritory(const Territory& territory);
  void updateNode(const Node& node);

  const QxGukey& GetActivityID() const { return war_.activityID; }  ///< names the war's chat room and boards
  const std::string& GetWarTierID() const { return war_.warTierID; }

  // --- null for an id that there is not ---
  const std::vector<Territory>& territories() const { return war_.territories; }
  const Territory* getTerritoryByID(std::string_view territoryID) const;
  const Node* getNodeByID(std::string_view nodeID) const;

  /// Nobody's for a territory that there is not.
  QxGukey ControllingGuildForTerritory(std::string_view territoryID) const;
  bool guildControlsTerritory(const QxGukey& guildID, std::string_view territoryID) const;
  bool territoryContainsGuild(std::string_view territoryID, const QxGukey& guildID) const;

 private:
  typename War::War war_;
};

class GuildWarData final : public WarData<FirstWar> {
 public:
  /// A guild attacks from its home and from all that it holds.
  bool guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const;
};

}  // namespace corvane
