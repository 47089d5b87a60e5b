#pragma once

#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/launch/MissionLaunchBaseScreenController.h"

namespace corvane {

class CorvaneRaidBounty_UI_MissionLaunch;

/// "CorvaneRaidMissionLaunch": who attacks the guild's boss. The bounty shows what the team is worth by its demands,
/// and can fill it.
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
  /// Own heroes of all tabs, in the order of the list.
  Heroes Candidates() const;
  void Attack(const std::vector<QxGukey>& chars);
  /// The bounty may be gone: an attack of which nothing was heard has counted.
  void LeaveIfUsed();

  engine::Ref<CorvaneRaidBounty_UI_MissionLaunch> bountyUI_;
  engine::Ref<engine::Button> autoFill_;
  engine::Ref<engine::Text> noScoreNote_;

  CorvaneRaidInfo info_;
  Rules<CharacterFilter> constraintFilter_;  // of the chosen chip
  bool refreshBountyUI_ = false;
  bool attacks_ = false;
};

}  // namespace corvane
