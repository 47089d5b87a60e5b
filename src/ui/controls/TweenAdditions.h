#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Tween.h"

namespace corvane {

/// Moves a button when it is pressed, by the tween animations on its object. Those that are missing come from a
/// template that many buttons share.
class TweenAdditions : public engine::Component, public engine::PressListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnPointerDown(const engine::PointerEvent& event) override;

  /// So that many of the same do not move together.
  void DOXGoToRandomPosForAnimID(std::string_view animID);
  /// Plays all of that id from their beginning.
  void DOXPlayAnimTemplateByID(std::string_view animID);

 private:
  std::vector<engine::TweenAnimation*> Find(std::string_view animID) const;
  void CloneAnimsFromTemplate();

  engine::Prototype<engine::TweenAnimation> animTemplate_;
  std::string buttonDownAnimID_;
  std::string buttonUpAnimID_;
};

}  // namespace corvane
