#pragma once

#include <memory>
#include <string>
#include <vector>

#include "account/TeamType.h"
#include "foundation/QxGukey.h"

namespace corvane {

class BattleEntity;
class JsonObject;
class OwnedItems;
class QxTeam_TeamData;

/// Some units in their order: a team that the player has saved, or one side of a battle.
class Team {
 public:
  Team(const QxGukey& teamID, std::string name) : teamID(teamID), name_(std::move(name)) {}

  QxGukey teamID;
  TeamType teamType = TeamType::Opponent;
  bool dirty = false;    ///< changed and not sent to the server yet
  bool deleted = false;  ///< to be deleted when the player leaves the list of teams

  const std::string& getName() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }

  const std::vector<std::shared_ptr<BattleEntity>>& getAllEntities() const { return entities_; }
  /// With `setTeamType` the unit takes the team's side.
  void addBattleEntity(std::shared_ptr<BattleEntity> unit, bool setTeamType);
  /// Only the first of that key.
  void removeBattleEntity(const QxGukey& unitID);
  std::vector<std::shared_ptr<BattleEntity>> getAllLeaders() const;
  std::int32_t livingCharacters() const;
  std::string ToDebugString() const;

  /// As the server stores it.
  QxTeam_TeamData getTeamData() const;
  /// With those of its heroes who are in their owner's barracks.
  static std::shared_ptr<Team> FromTeamData(const QxTeam_TeamData& data, const OwnedItems& owner);
  // The form within recorded battles, which has no name.
  JsonObject ToJson() const;
  static std::shared_ptr<Team> FactoryFromJson(const JsonObject& json);

 private:
  std::string name_;
  std::vector<std::shared_ptr<BattleEntity>> entities_;
};

}  // namespace corvane
