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

/// A constraint of a bounty as an icon, with a check mark if the team meets it.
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

/// Shows all constraints of a bounty.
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

/// Shows the quality of a bounty, from common to mythic, with one of several labels.
class CorvaneRaidBounty_RarityPicker : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Switch(QxCorvaneRaid_BountyQuality quality);

 private:
  std::vector<engine::Ref<engine::Text>> infos_;
};

}  // namespace corvane
