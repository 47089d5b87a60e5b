#pragma once

#include <vector>

#include "engine/Binding.h"
#include "features/corvaneraids/BountyConstraints.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class ToolTipXController;

/// One thing that a bounty asks, as an icon. A tick says that the team has somebody for it.
class CorvaneRaidBountyConstraint_UI : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  void Init(BountyConstraint constraint);
  const BountyConstraint& Constraint() const { return constraint_; }
  bool Check(const BountyCheck::Heroes& heroes, BountyCheck& check);
  bool IsChecked() const { return isChecked_; }
  void SetSelected(bool selected);

  engine::Callbacks<> onClick;

 private:
  BountyConstraint constraint_;
  bool isChecked_ = false;
  engine::Ref<engine::SceneObject> checkMark_, selectedFrame_;
  engine::Ref<engine::Image> mainSprite_;
  engine::Ref<engine::Text> subText_;
  engine::Ref<ToolTipXController> tooltip_;
};

/// All that a bounty asks.
class CorvaneRaidBounty_UI : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Init(const std::vector<QxCorvaneRaid_Constraint>& constraints);
  void Uninit() { Init({}); }

 protected:
  using Widget = engine::Ref<CorvaneRaidBountyConstraint_UI>;
  std::vector<Widget> constraints;

 private:
  engine::Prototype<CorvaneRaidBountyConstraint_UI> widget_;
  engine::Ref<engine::SceneObject> constraintParent_;
};

/// How good a bounty is: one of several labels, from common to mythic.
class CorvaneRaidBounty_RarityPicker : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Switch(QxCorvaneRaid_BountyQuality quality);

 private:
  std::vector<engine::Ref<engine::Text>> infos_;
};

}  // namespace corvane
