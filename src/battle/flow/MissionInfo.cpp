/*
 * Prepares a battle: it gathers the player's team and builds the stages from the mission's
 * definition. The constructors for given units and for a permission fill the team with clones
 * first and then call SetDefinition(), which throws if there is no definition. The constructor for
 * JSON restores what ToJson() has written. Stages can then draw enemies by weight from the
 * mission's pool, at the level that getNodeLevel() determines.
 */
#include "battle/flow/MissionInfo.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/Team.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/EnemyMaking.h"
#include "battle/units/Character.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/Random.h"
#include "gamedata/Definitions.h"
#include "protocol/hero.h"
#include "protocol/multiplayer.h"

namespace corvane {

namespace {

std::shared_ptr<Team> PlayerTeam() {
  const auto team = std::make_shared<Team>(QxGukey(), "");
  team->teamType = TeamType::Player;
  return team;
}

/// Returns a random index. The weights determine the probability.
template <class Weighted>
std::size_t Pick(const std::vector<Weighted>& from, std::string_view what) {
  // Subtracts the weights from a random number until it drops below 1. With weights 2, 3 and 5, a
  // 6 becomes 4, 1 and -4 and selects index 2. An entry with weight 0 is not selected.
  std::int64_t sum = 0;
  for (const Weighted& entry : from) sum += entry.Weight;
  // The upper limit of at least 1 keeps the range valid if the weights add up to 0. No entry is
  // selected then, and the error below is logged with index 0 as the result.
  std::int64_t left = Random::Between(1, std::max<std::int64_t>(sum, 1));
  for (std::size_t i = 0; i < from.size(); ++i)
    if ((left -= from[i].Weight) < 1) return i;
  Logger::Error("getCharacterFromPool() got outside the loop without picking " + std::string(what) + "... that's bad?",
                Logger::LocalAndRemote);
  return 0;
}

}  // namespace

MissionInfo::MissionInfo(std::span<const std::shared_ptr<BattleEntity>> units, std::string missionFilename,
                         MissionType type, const QxGukey& opponentGukey, std::int32_t nodeLevelOverride)
    : missionXMLFilename(std::move(missionFilename)),
      missionType(type),
      primaryTeam(PlayerTeam()),
      opponentGukey(opponentGukey),
      nodeLevelOverride_(nodeLevelOverride) {
  // The first unit becomes the leader.
  for (const auto& unit : units) AddClone(*unit, unit == units.front());
  SetDefinition(Definitions::Load<MissionXML>(missionXMLFilename));
}

MissionInfo::MissionInfo(QxMission_MissionInfo permission, std::int32_t nodeLevelOverride)
    : missionXMLFilename(permission.missionName),
      primaryTeam(PlayerTeam()),
      permission_(std::move(permission)),
      nodeLevelOverride_(nodeLevelOverride) {
  const std::vector<QxGukey>& heroes = ticket().characterIDs;
  const std::vector<QxGukey>& allies = ticket().allyIDs;
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    // Heroes that are also listed as allies belong to friends and come from the host; the others
    // are the player's own. A hero that cannot be found is left out, and the mission goes on
    // without it.
    if (std::find(allies.begin(), allies.end(), heroes[i]) == allies.end()) {
      if (const auto hero = Session::Current().LocalPlayer().getHeroByID(heroes[i], true)) AddClone(*hero, i == 0);
    } else if (const auto friendHero = BattleHost::Current().FriendHero(heroes[i])) {
      AddClone(*friendHero, i == 0);
    } else {
      Logger::Error("Unable to find friend hero", Logger::LocalAndRemote);
    }
  }
  // Read from the member, as the parameter has been moved from. A definition sent with the
  // permission goes before the one stored under the mission's name.
  const std::string& xml = permission_.missionXMLString;
  SetDefinition(xml.empty() ? Definitions::Load<MissionXML>(missionXMLFilename)
                            : Definitions::Read<MissionXML>(missionXMLFilename, xml));
}

// Restores the team, the type and the stages, but loads no definition. An unknown type or a stage
// that is not an object throws a FormatError.
MissionInfo::MissionInfo(const JsonObject& json) : primaryTeam(Team::FactoryFromJson(json.GetObject("primaryTeam"))) {
  const auto type = json.Get<std::string>("missionType");
  const auto found = FindEnum(type, missionTypeMembers);
  if (!found) throw FormatError("Unknown type of mission '" + type + "'");
  missionType = *found;
  for (const JsonValue& stage : json.GetArray("stages")) {
    if (!stage.AsObject()) throw FormatError("A stage of a mission is not an object");
    stages.emplace_back(*stage.AsObject());
  }
}

std::shared_ptr<MissionInfo> MissionInfo::FactoryFromJson(const JsonObject& json) {
  return std::make_shared<MissionInfo>(json);
}

JsonObject MissionInfo::ToJson() const {
  JsonArray written;
  for (const MissionStage& stage : stages) written.Add(stage.ToJson());
  return {{"primaryTeam", primaryTeam->ToJson()},
          {"missionType", convertToString(missionType, missionTypeMembers)},
          {"stages", std::move(written)}};
}

// The team gets a copy, so that marking the leader here and later changes in battle do not touch
// the original hero.
void MissionInfo::AddClone(const BattleEntity& unit, bool isLeader) {
  const auto clone = unit.Clone();
  clone->IsLeader = isLeader;
  primaryTeam->addBattleEntity(clone, true);
}

// Called last by the constructors, because each stage is built with a reference to this object and
// should find the team and the definition in place.
void MissionInfo::SetDefinition(std::shared_ptr<const MissionXML> xml) {
  if (!xml) throw FormatError("The mission '" + missionXMLFilename + "' has no valid definition");
  missionXML = std::move(xml);
  stages.reserve(missionXML->Stages.size());
  for (const StageXML& stage : missionXML->Stages) stages.emplace_back(stage, *this);
}

// The first known level counts: the override, the host's, the one for debugging, and finally 1.
std::int32_t MissionInfo::getNodeLevel() const {
  if (nodeLevelOverride_ != noLevel) return nodeLevelOverride_;
  if (const std::int32_t level = BattleHost::Current().NodeLevel(*this); level != noLevel) return level;
  return customDebugLevel_ != noLevel ? customDebugLevel_ : 1;
}

void MissionInfo::AddAllyTeams(const std::vector<QxMultiplayer_Team>& teams) {
  for (const QxMultiplayer_Team& team : teams) {
    // The local player's heroes are already in the team and would appear twice.
    if (team.ownerGukey == Session::Current().LocalPlayer().KesplayerGukey()) continue;
    for (const QxItem_PlatformHeroItem& record : team.heroes)
      if (const auto hero = GlobalDataCache::characterFromPlatformItem(record, false)) {
        // Compares addresses, so the loop must go by reference. The first hero of each ally's team
        // is marked as a leader, beside the player's own.
        hero->IsLeader = &record == &team.heroes.front();
        primaryTeam->addBattleEntity(hero, true);
      }
  }
}

std::shared_ptr<Character> MissionInfo::GetCharacterFromPool(const StageXML::EnemyEntry& entry) const {
  const MissionXML::EnemyPool& pool = missionXML->Pool;
  // CreateEnemyFromPool() would return null for this without a message, and Pick() needs at least
  // one entry for a valid index.
  if (pool.Enemies.empty() || !pool.Factors || pool.Factors->empty()) {
    Logger::Error("A stage draws enemies from a pool without heroes or elements", Logger::LocalAndRemote,
                  {{"mission", missionXMLFilename}});
    return nullptr;
  }
  // Hero and element are drawn independently: chances of 1/4 and 1/2 give 1/8 for the pair. The
  // separate statement fixes which is drawn first.
  const std::size_t enemy = Pick(pool.Enemies, "an enemy");
  return CreateEnemyFromPool(entry, pool, enemy, Pick(*pool.Factors, "a factor"), getNodeLevel());
}

}  // namespace corvane
