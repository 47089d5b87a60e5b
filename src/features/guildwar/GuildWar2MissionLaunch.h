#pragma once

#include "features/launch/MissionLaunchScreenController.h"
#include "protocol/guildwar2.h"

namespace corvane {

class DeployedAirshipChooser;

/// "MissionLaunchGuildWar2": the team for a battle or a flight of the second war, in which heroes keep their wounds.
/// Who has fallen stays at home.
class GuildWar2MissionLaunch : public MissionLaunchScreenController {
 public:
  using Damage = QxGuildWar2_CharacterDamageData;

  void OnCreated() override;
  /// Of the node's defenders, in their order. After the set-up.
  void ShowEnemyDamage(const std::vector<Damage>& damage) const;

 protected:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  std::vector<QxGukey> GetBusyCharacterIDs() const override;
  void ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const override;
  /// Somebody of the player's is hurt, or well again.
  virtual void OnDamageChanged() { UpdateCharacterChooser(); }
};

/// "MissionLaunchGuildWar2Deploy": the same with a team that has flown there. The player chooses one of the airships
/// that have arrived.
class GuildWar2MissionLaunchDeploy final : public GuildWar2MissionLaunch {
 public:
  void Bind(engine::Binding& bind) override;
  /// Where the node lies. After the set-up.
  void SetTerritory(const std::string& territoryID);

 private:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  void UpdateCharacterChooser() override {}
  void toggleCharacter(const Hero&, bool) override {}  // they go together
  void OnTabSelected(const TabButton&) override {}     // there are none
  void OnDamageChanged() override { ChooseAirship(selectedAirshipID_); }
  void ChooseAirship(const QxGukey& airshipID);

  engine::Ref<DeployedAirshipChooser> deployedAirshipChooser_;
  std::string territoryID_;
  QxGukey selectedAirshipID_;
};

}  // namespace corvane
