#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Tween.h"

namespace corvane {

/// Animates a button when it is pressed, with the tween animations on its object. Missing ones come from a shared
/// template.
class TweenAdditions : public engine::Component, public engine::PressListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnPointerDown(const engine::PointerEvent& event) override;

  /// Starts at a random position, so that equal animations do not run in parallel.
  void DOXGoToRandomPosForAnimID(std::string_view animID);
  /// Restarts all animations with this id.
  void DOXPlayAnimTemplateByID(std::string_view animID);

 private:
  std::vector<engine::TweenAnimation*> Find(std::string_view animID) const;
  void CloneAnimsFromTemplate();

  engine::Prototype<engine::TweenAnimation> animTemplate_;
  std::string buttonDownAnimID_;
  std::string buttonUpAnimID_;
};

}  // namespace corvane
