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

/// How far a hero is in its level or rank, and how far it would come.
class XPGainedInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void Show(const Character& hero, float percent, const std::string& change);
  void Hide();
  /// By how much the last training was better than usual; 0 hides it.
  void ShowBonus(float multiplier);

 private:
  engine::Ref<engine::SceneObject> container_;
  engine::Ref<engine::Text> levelText_, xpBarText_, levelChangeText_, bonusXPText_;
  engine::Ref<engine::Image> factorImage_;
  engine::Ref<engine::Slider> xpBar_;
};

}  // namespace corvane
