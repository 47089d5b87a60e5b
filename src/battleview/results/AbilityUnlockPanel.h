#pragma once

#include <memory>

#include "engine/Binding.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Text;
}

namespace corvane {

class Ability;
class BattleEntity;
class CharacterPortraitContainer;

/// Shows an ability that a hero has unlocked. A tap continues.
class AbilityUnlockPanel : public engine::Component, public engine::ClickListener {
 public:
  void Bind(engine::Binding& bind) override;
  void configure(std::shared_ptr<BattleEntity> hero, const Ability& ability);
  void OnPointerClick(const engine::PointerEvent& event) override;

  engine::Callbacks<> onClosed;

 private:
  engine::Ref<CharacterPortraitContainer> characterPortraitContainer_;
  engine::Ref<engine::Text> abilityName_, abilityDesc_;
};

}  // namespace corvane
