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

/// An ordered list of units: a saved team or one side of a battle.
class Team {
 public:
  Team(const QxGukey& teamID, std::string name) : teamID(teamID), name_(std::move(name)) {}

  QxGukey teamID;
  TeamType teamType = TeamType::Opponent;
  bool dirty = false;    ///< changed, but not sent to the server yet
  bool deleted = false;  ///< deleted when the player leaves the list of teams

  const std::string& getName() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }

  const std::vector<std::shared_ptr<BattleEntity>>& getAllEntities() const { return entities_; }
  /// With `setTeamType`, the unit joins the team's side.
  void addBattleEntity(std::shared_ptr<BattleEntity> unit, bool setTeamType);
  /// Removes only the first unit with this key.
  void removeBattleEntity(const QxGukey& unitID);
  std::vector<std::shared_ptr<BattleEntity>> getAllLeaders() const;
  std::int32_t livingCharacters() const;
  std::string ToDebugString() const;

  /// The format of the server.
  QxTeam_TeamData getTeamData() const;
  /// Includes only heroes in the owner's barracks.
  static std::shared_ptr<Team> FromTeamData(const QxTeam_TeamData& data, const OwnedItems& owner);
  // The format of recorded battles, which omits the name.
  JsonObject ToJson() const;
  static std::shared_ptr<Team> FactoryFromJson(const JsonObject& json);

 private:
  std::string name_;
  std::vector<std::shared_ptr<BattleEntity>> entities_;
};

}  // namespace corvane
