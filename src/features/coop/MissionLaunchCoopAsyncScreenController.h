#pragma once

#include "features/coop/CoopLaunchScreenResult.h"
#include "features/launch/MissionLaunchBaseScreenController.h"

namespace corvane {

class CoopAllies;
class CoopRegion;
class PlayerInfoPanel;

/// "MissionLaunchCoopAsync": the choice of a team and an ally's team for raids in a co-op dungeon.
class MissionLaunchCoopAsyncScreenController final : public MissionLaunchBaseScreenController {
 public:
  /// Opens the screen when the dungeon's mission is loaded.
  static void Open(std::shared_ptr<CoopRegion> region, CoopLaunchScreenResultDelegate onResult);

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Init(std::shared_ptr<CoopRegion> region, std::shared_ptr<const MissionXML> mission,
            CoopLaunchScreenResultDelegate onResult);

 private:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  Rules<CharacterFilter> CharacterFilters() const override;
  void OnTeamChanged() override;
  void OnTabSelected(const TabButton& tab) override;
  const char* TabPreference() const override { return "CoopLaunchTab"; }

  void ShowAlly();
  void RefreshConfirmButton();
  void ConfirmClick();
  void CheckRaidRequirements(const QxGukey& airshipID);
  void StartRaid(const QxGukey& airshipID, std::int32_t amount);
  void SaveCoopTeam();

  engine::Ref<CoopAllies> allies_;
  engine::Ref<engine::SceneObject> selectAllyLabel_, allyTeamContainer_;
  engine::Ref<PlayerInfoPanel> allyDetailsPanel_;
  engine::Ref<LeaderAbilityTabControl> allyLeaderPanel_;
  std::vector<engine::Ref<CharacterPortraitContainer>> allyHeroContainers_;
  engine::Ref<engine::Button> saveTeamButton_;
  std::shared_ptr<CoopRegion> coopRegion_;
  CoopLaunchScreenResultDelegate onResult_;
};

}  // namespace corvane
