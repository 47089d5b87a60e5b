#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Ability;

/// The icon and level of an ability outside of battles.
class AbilityPanelButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// `iconOverride` is used for abilities of equipment.
  void setAbility(const Ability& ability, bool locked, const std::string& iconOverride = {});
  void SetHighlighted(bool highlighted);

 private:
  engine::Ref<engine::Image> abilityImage_;
  engine::Ref<engine::SceneObject> highlightImage_, lockedImage_, maxUpgradedImage_, maxUpgradedHighlightImage_;
  engine::Ref<engine::Text> levelText_;
  bool isMaxUpgraded_ = false;
};

}  // namespace corvane
