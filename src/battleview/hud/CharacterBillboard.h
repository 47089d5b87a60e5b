#pragma once

#include <memory>

#include "battle/show/EffectSequence.h"
#include "engine/scene/Component.h"

namespace corvane {

class BattleEntity;
class CharacterSpawnController;

/// What hangs over a unit in battle: health, initiative, level, element and the effects that lie on it. It follows the
/// unit without being laid out anew.
class CharacterBillboard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  void setSpawner(CharacterSpawnController* spawner);
  CharacterSpawnController* spawner() const { return spawner_.Get(); }
  const std::shared_ptr<BattleEntity>& getCharacter() const;  ///< null without one
  /// Once a frame, by the battle screen.
  void tick(float seconds);

  // --- what steps tell it ---
  void UpdateHP(const EffectSequence_UpdateHP& update);
  void UpdateEffects(const EffectSequence_UpdateEffects& update);
  void UpdateAttackOrder(const EffectSequence_UpdateAttackOrder& update);

  /// The text rises over the unit; `verticalBuffer` keeps it above the one before.
  void attachFloatyText(engine::SceneObject& text, float verticalBuffer);

 private:
  engine::Ref<CharacterSpawnController> spawner_;
};

}  // namespace corvane
