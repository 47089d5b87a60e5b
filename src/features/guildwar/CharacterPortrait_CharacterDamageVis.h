#pragma once

#include "protocol/guildwar2.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace engine {
class Button;
}

namespace corvane {

/// On a portrait: the wounds that a hero of the second war keeps, and when who has fallen is back. The player's own can
/// be woken up for gems.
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

  engine::Ref<engine::SceneObject> fallen_;  // what shows of who has fallen
  engine::Ref<engine::Text> deathTimer_;
  engine::Ref<engine::Button> reviveButton_;
  engine::Ref<CharacterPortraitContainer> portrait_;
  QxGuildWar2_CharacterDamageData damage_;  // a copy: every push replaces the records
  engine::RoutineHandle countdown_;
};

}  // namespace corvane
