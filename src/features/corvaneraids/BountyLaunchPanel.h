#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/units/CharacterFilter.h"
#include "engine/Geometry.h"
#include "engine/Routine.h"
#include "features/corvaneraids/BountyPanels.h"
#include "gamedata/RaidLookups.h"

namespace engine {
class Slider;
}

namespace corvane {

class CustomSlider;
class Gradient;

/// A reward of a bounty, with the amount for this team and the maximum.
class ExpectedRewardsInfo : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  const std::string& Prefix() const { return prefix_; }
  /// Moves the bar to the new amount and colour. Hidden if the maximum is 0.
  void Show(const BountyReward& reward, engine::Color color);

 private:
  engine::Routine Move(float value, float maximum, engine::Color color);

  engine::Ref<engine::Slider> slider_;
  engine::Ref<Gradient> fill_;
  engine::Ref<engine::Text> text_;
  engine::Ref<ToolTipXController> tooltip_;
  std::string prefix_;  // of its columns in the table of bounties
  std::int32_t precision_ = 0;
  engine::RoutineHandle moving_;
};

/// A bounty's constraints and rewards on the launch screen. Buttons filter the list of heroes by a constraint.
class CorvaneRaidBounty_UI_MissionLaunch final : public CorvaneRaidBounty_UI {
 public:
  void Bind(engine::Binding& bind) override;

  using ConstraintFilterDelegate = std::function<void(Rules<CharacterFilter> filters)>;
  void Init(const QxItem_RaidBountyItem& bounty, ConstraintFilterDelegate addFilterToCharacterChooser);
  /// Called after each change of the team.
  void Refresh(const BountyCheck::Heroes& team);

  std::vector<QxCorvaneRaid_Constraint> MetConstraints() const;
  std::vector<const BountyConstraint*> OpenConstraints() const;

 private:
  void AddChips();
  void OnChipClick(const CorvaneRaidBountyConstraint_UI* chip);

  engine::Ref<CustomSlider> damageBonus_;
  std::vector<engine::Ref<ExpectedRewardsInfo>> expectedRewardInfos_;
  engine::Prototype<CorvaneRaidBountyConstraint_UI> chip_;
  engine::Ref<engine::SceneObject> alternativeConstraintParent_;
  engine::Ref<engine::Text> alternativeConstraintText_;

  QxCorvaneRaid_BountyQuality quality_{};
  ConstraintFilterDelegate addFilterToCharacterChooser_;
  std::vector<Widget> chips_;
  const CorvaneRaidBountyConstraint_UI* selectedChip_ = nullptr;
};

}  // namespace corvane
