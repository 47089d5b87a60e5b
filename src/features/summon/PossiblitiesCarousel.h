#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"
#include "ui/controls/CountControl.h"

namespace corvane {

class Character;
class CharacterPortraitContainer;

/// The possible heroes of a summon, in an endless strip that scrolls by itself or with the finger.
class PossiblitiesCarousel : public engine::Component, public engine::DragListener, public engine::PressListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

  /// Hides the strip if the possible heroes are unknown.
  void ShowForOffer(const std::string& offerID);

  bool TakesDrag(engine::Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
  void OnDrag(const engine::PointerEvent& event) override;
  void OnPointerDown(const engine::PointerEvent&) override { isPaused_ = true; }
  void OnPointerUp(const engine::PointerEvent&) override { isPaused_ = false; }

 private:
  struct Place {
    engine::Ref<CharacterPortraitContainer> portrait;
    std::ptrdiff_t carouselIndex = 0;  // position in the endless strip
    float x = 0;
  };
  void MakePortraits();
  void UpdateCharacter(const Place& place);
  void MoveHeroes(float movement);

  engine::Prototype<CharacterPortraitContainer> portraitTemplate_;
  engine::Ref<engine::SceneObject> heroesRoot_;
  float portraitSpacing_ = 110, scrollSpeed_ = 60;
  std::int32_t portraitCount_ = 9;
  std::vector<Place> places_;
  std::vector<std::shared_ptr<Character>> characters_;
  bool isPaused_ = false;
};

/// The number of summons that the player can pay for.
class SummonCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::string itemNames_;   // currencies that count with their amount, separated by commas
  std::string itemPrefix_;  // prefixes of currencies that count once if they are enough for a summon, separated by bars
  std::string prefixOmission_;  // exceptions
};

}  // namespace corvane
