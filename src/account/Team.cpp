#include "account/Team.h"

#include <algorithm>

#include "account/OwnedItems.h"
#include "battle/units/Character.h"
#include "foundation/Json.h"
#include "protocol/hero.h"

namespace corvane {

void Team::addBattleEntity(std::shared_ptr<BattleEntity> unit, bool setTeamType) {
  if (!unit) return;
  if (setTeamType) unit->teamType = teamType;
  entities_.push_back(std::move(unit));
}

void Team::removeBattleEntity(const QxGukey& unitID) {
  const auto found = std::ranges::find(entities_, unitID, [](const auto& unit) { return unit->uniqueID; });
  if (found != entities_.end()) entities_.erase(found);
}

std::vector<std::shared_ptr<BattleEntity>> Team::getAllLeaders() const {
  std::vector<std::shared_ptr<BattleEntity>> leaders;
  std::ranges::copy_if(entities_, std::back_inserter(leaders), [](const auto& unit) { return unit->IsLeader; });
  return leaders;
}

std::int32_t Team::livingCharacters() const {
  return static_cast<std::int32_t>(std::ranges::count_if(entities_, [](const auto& unit) { return unit->HP() > 0; }));
}

std::string Team::ToDebugString() const {
  std::string names;
  for (const auto& unit : entities_) names += (names.empty() ? "" : ",") + unit->XmlName();
  return names;
}

QxTeam_TeamData Team::getTeamData() const {
  QxTeam_TeamData data;
  data.teamID = teamID;
  data.teamName = name_;
  for (const auto& unit : entities_) data.heroes.push_back(unit->uniqueID);
  return data;
}

std::shared_ptr<Team> Team::FromTeamData(const QxTeam_TeamData& data, const OwnedItems& owner) {
  const auto team = std::make_shared<Team>(data.teamID, data.teamName);
  team->teamType = TeamType::Player;
  for (const QxGukey& id : data.heroes) team->addBattleEntity(owner.getHeroByID(id, true), true);
  return team;
}

JsonObject Team::ToJson() const {
  JsonArray heroes;
  for (const auto& unit : entities_)
    if (const auto* hero = dynamic_cast<const Character*>(unit.get())) heroes.Add(hero->ToJson());
  JsonObject json;
  json.Put("teamID", teamID.ToString());
  json.Put("teamType", convertToString(teamType, teamTypeNames));
  json.Put("chars", std::move(heroes));
  json.Put("ships", JsonArray());
  return json;
}

std::shared_ptr<Team> Team::FactoryFromJson(const JsonObject& json) {
  const auto team = std::make_shared<Team>(QxGukey(json.Get<std::string>("teamID")), "");
  team->teamType = convertToEnum(json.Get<std::string>("teamType"), teamTypeNames);
  for (const JsonValue& hero : json.GetArray("chars")) {
    const JsonObject* its = hero.AsObject();
    if (!its) throw FormatError("A unit in \"chars\" is not an object");
    team->addBattleEntity(Character::FactoryFromJson(*its), true);
  }
  return team;
}

}  // namespace corvane
