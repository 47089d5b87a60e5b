#pragma once

#include "protocol/guildwar2.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace engine {
class Button;
}

namespace corvane {

/// Shows a hero's wounds in the second war on the portrait, and the time until a fallen hero returns. The player's own
/// heroes can be revived for gems.
class CharacterPortrait_CharacterDamageVis final : public PortraitDamageVis {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { RefreshHealth(); }
  void SetDamageData(CharacterPortraitContainer& portrait, const QxGuildWar2_CharacterDamageData& damage) override;

 private:
  void RefreshHealth();
  engine::Routine CountDown();
  void OnReviveCharacter() const;

  engine::Ref<engine::SceneObject> fallen_;  // shown for fallen heroes
  engine::Ref<engine::Text> deathTimer_;
  engine::Ref<engine::Button> reviveButton_;
  engine::Ref<CharacterPortraitContainer> portrait_;
  QxGuildWar2_CharacterDamageData damage_;  // a copy, because every push replaces the records
  engine::RoutineHandle countdown_;
};

}  // namespace corvane
