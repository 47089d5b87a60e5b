#pragma once

#include <unordered_map>

#include "features/guildwar/AnyWar.h"
#include "features/guildwar/Wars.h"

namespace corvane {

/// The latest state of a war. Owns the records, which every update replaces, so keep their ids instead of pointers.
template <class War>
class WarData : public AnyWar {
 public:
  using Territory = typename War::Territory;
  using Node = typename War::Node;

  void setWar(typename War::War war, const WarTimes& when);
  /// Fires `WarNodeAttacked` for nodes that another guild has taken.
  void updateTerritory(const Territory& territory);
  void updateNode(const Node& node);

  const QxGukey& GetActivityID() const { return war_.activityID; }  ///< key of the chat room and leaderboards
  const std::string& GetWarTierID() const { return war_.warTierID; }

  // --- null if the id is unknown ---
  const std::vector<Territory>& territories() const { return war_.territories; }
  const Territory* getTerritoryByID(std::string_view territoryID) const;
  const Node* getNodeByID(std::string_view nodeID) const;

  /// Returns an empty key if nobody controls the territory or it is unknown.
  QxGukey ControllingGuildForTerritory(std::string_view territoryID) const;
  bool guildControlsTerritory(const QxGukey& guildID, std::string_view territoryID) const;

 protected:
  /// Called after each change of the records.
  virtual void OnChanged() {}

 private:
  typename War::War war_;
};

class GuildWarData final : public WarData<FirstWar> {
 public:
  /// A guild can attack its home, its own territories and their neighbours.
  bool guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const;
};

class GuildWar2Data final : public WarData<SecondWar> {
 public:
  using DeployingTask = QxGuildWar2_DeployingAirshipTask;
  using DamageData = QxGuildWar2_CharacterDamageData;

  void setWar(QxGuildWar2_War war, const WarTimes& when);

  /// A guild can attack its home and its own territories. Their neighbours must be reached by airship first.
  bool guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const;
  bool CanDeployToTerritory(const QxGukey& guildID, std::string_view territoryID) const;
  /// True if an airship of the player has arrived there.
  bool IsPlayerDeployedAtTerritory(const QxGukey& playerID, std::string_view territoryID) const;
  bool PlayerCanAttackTerritory(const QxGukey& playerID, const QxGukey& guildID, std::string_view territoryID) const;

  // --- travelling airships by id ---
  void UpdateDeployingAirships(const std::vector<DeployingTask>& tasks);
  const std::unordered_map<QxGukey, DeployingTask>& GetDeployingAirships() const { return deploying_; }
  /// Returns gems.
  static std::int32_t GetSpeedUpCostForDeployingTask(const DeployingTask& task);

  // --- wounded heroes of the player by id ---
  void UpdateCharacterDamage(const std::vector<DamageData>& damage);
  const std::unordered_map<QxGukey, DamageData>& GetDamageDataForPlayerCharacters() const { return damage_; }
  /// Returns all heroes with less than full health.
  std::unordered_map<QxGukey, float> GetHealthFractionsForPlayerCharacters() const;
  float GetHealthFractionForCharacter(const QxGukey& characterID) const;
  /// Returns 1 for fallen heroes whose time is over.
  static float HealthFraction(const DamageData& damage);

 private:
  void OnChanged() override { RefreshOccupiedIDs(); }
  void RefreshOccupiedIDs();

  std::unordered_map<QxGukey, DeployingTask> deploying_;
  std::unordered_map<QxGukey, DamageData> damage_;
};

}  // namespace corvane
