#pragma once

#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/launch/MissionLaunchBaseScreenController.h"

namespace corvane {

class CorvaneRaidBounty_UI_MissionLaunch;

/// "CorvaneRaidMissionLaunch": the choice of a team to attack the guild's boss. Shows how well the team fits the bounty
/// and can fill it automatically.
class MissionLaunchCorvaneRaidScreenController final : public MissionLaunchBaseScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void ScreenDidHideDialog() override { LeaveIfUsed(); }

  using MissionLaunchBaseScreenController::Initialize;
  void Initialize(CorvaneRaidInfo info);

 private:
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  void UpdateCharacterChooser() override;
  void OnTeamChanged() override;

  void OnAutoFillClick();
  /// Returns the player's available heroes of all tabs, sorted like the list.
  Heroes Candidates() const;
  void Attack(const std::vector<QxGukey>& chars);
  /// Closes the screen if the bounty was used. This happens if the answer to an attack was lost.
  void LeaveIfUsed();

  engine::Ref<CorvaneRaidBounty_UI_MissionLaunch> bountyUI_;
  engine::Ref<engine::Button> autoFill_;
  engine::Ref<engine::Text> noScoreNote_;

  CorvaneRaidInfo info_;
  Rules<CharacterFilter> constraintFilter_;  // of the selected chip
  bool refreshBountyUI_ = false;
  bool attacks_ = false;
};

}  // namespace corvane
