#pragma once

#include <unordered_map>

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

 protected:
  /// Some of the records are new.
  virtual void OnChanged() {}

 private:
  typename War::War war_;
};

class GuildWarData final : public WarData<FirstWar> {
 public:
  /// A guild attacks from its home and from all that it holds.
  bool guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const;
};

class GuildWar2Data final : public WarData<SecondWar> {
 public:
  using DeployingTask = QxGuildWar2_DeployingAirshipTask;
  using DamageData = QxGuildWar2_CharacterDamageData;

  void setWar(QxGuildWar2_War war, const WarTimes& when);

  /// A guild attacks from its home and from what it holds. To all that lies next to it an airship has to fly first.
  bool guildCanAttackTerritory(const QxGukey& guildID, std::string_view territoryID) const;
  bool CanDeployToTerritory(const QxGukey& guildID, std::string_view territoryID) const;
  /// Whether an airship of the player's has arrived there.
  bool IsPlayerDeployedAtTerritory(const QxGukey& playerID, std::string_view territoryID) const;
  bool PlayerCanAttackTerritory(const QxGukey& playerID, const QxGukey& guildID, std::string_view territoryID) const;

  // --- airships on their way, by their ids ---
  void UpdateDeployingAirships(const std::vector<DeployingTask>& tasks);
  const std::unordered_map<QxGukey, DeployingTask>& GetDeployingAirships() const { return deploying_; }
  /// In gems.
  static std::int32_t GetSpeedUpCostForDeployingTask(const DeployingTask& task);

  // --- the player's heroes who are hurt, by their ids ---
  void UpdateCharacterDamage(const std::vector<DamageData>& damage);
  const std::unordered_map<QxGukey, DamageData>& GetDamageDataForPlayerCharacters() const { return damage_; }
  /// Of all who are not well now.
  std::unordered_map<QxGukey, float> GetHealthFractionsForPlayerCharacters() const;
  float GetHealthFractionForCharacter(const QxGukey& characterID) const;
  /// 1 for a fallen hero who is back.
  static float HealthFraction(const DamageData& damage);

 private:
  void OnChanged() override { RefreshOccupiedIDs(); }
  void RefreshOccupiedIDs();

  std::unordered_map<QxGukey, DeployingTask> deploying_;
  std::unordered_map<QxGukey, DamageData> damage_;
};

}  // namespace corvane
