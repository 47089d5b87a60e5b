#pragma once

#include "features/launch/MissionLaunchScreenController.h"
#include "protocol/guildwar2.h"

namespace corvane {

class DeployedAirshipChooser;

/// "MissionLaunchGuildWar2": chooses the team for a battle or flight of the second war. Heroes keep their wounds, and
/// fallen heroes are not available.
class GuildWar2MissionLaunch : public MissionLaunchScreenController {
 public:
  using Damage = QxGuildWar2_CharacterDamageData;

  void OnCreated() override;
  /// Takes the damage of the node's defenders in their order. Call after the set-up.
  void ShowEnemyDamage(const std::vector<Damage>& damage) const;

 protected:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  std::vector<QxGukey> GetBusyCharacterIDs() const override;
  void ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const override;
  /// Called when the health of the player's heroes has changed.
  virtual void OnDamageChanged() { UpdateCharacterChooser(); }
};

/// "MissionLaunchGuildWar2Deploy": chooses one of the player's airships that have arrived at the node's territory. Its
/// team fights.
class GuildWar2MissionLaunchDeploy final : public GuildWar2MissionLaunch {
 public:
  void Bind(engine::Binding& bind) override;
  /// Sets the territory of the node. Call after the set-up.
  void SetTerritory(const std::string& territoryID);

 private:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  void UpdateCharacterChooser() override {}
  void toggleCharacter(const Hero&, bool) override {}                       // the team stays together
  void ConfirmEmptyPlaces(std::function<void()> then) override { then(); }  // nobody can join it here
  void OnTabSelected(const TabButton&) override {}                          // there are no tabs
  void OnDamageChanged() override { ChooseAirship(selectedAirshipID_); }
  void ChooseAirship(const QxGukey& airshipID);

  engine::Ref<DeployedAirshipChooser> deployedAirshipChooser_;
  std::string territoryID_;
  QxGukey selectedAirshipID_;
};

}  // namespace corvane
