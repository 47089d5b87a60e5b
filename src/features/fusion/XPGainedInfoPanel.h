#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class Character;

/// A hero's progress in its level or rank, and the expected gain.
class XPGainedInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Show(const Character& hero, float percent, const std::string& change);
  void Hide();
  /// Shows the bonus of the last training. 0 hides it.
  void ShowBonus(float multiplier);

 private:
  engine::Ref<engine::SceneObject> container_;
  engine::Ref<engine::Text> levelText_, xpBarText_, levelChangeText_, bonusXPText_;
  engine::Ref<engine::Image> factorImage_;
  engine::Ref<engine::Slider> xpBar_;
};

}  // namespace corvane
