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

/// One reward of a bounty: how much it will be with this team, and how much it could be.
class ExpectedRewardsInfo : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  const std::string& Prefix() const { return prefix_; }
  /// Hidden when there is none to be had. The bar goes there, and takes the colour.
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

/// What a bounty asks and brings, while its team is chosen. Chips narrow the list of heroes to those who meet one
/// constraint.
class CorvaneRaidBounty_UI_MissionLaunch final : public CorvaneRaidBounty_UI {
 public:
  void Bind(engine::Binding& bind) override;

  using ConstraintFilterDelegate = std::function<void(Rules<CharacterFilter> filters)>;
  void Init(const QxItem_RaidBountyItem& bounty, ConstraintFilterDelegate addFilterToCharacterChooser);
  /// After every change of the team.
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
