#pragma once

#include <memory>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class BattleEntity;
class CharacterSpawnController;
struct EffectIcon;

/// The icon of an effect on a unit, with its number.
class EffectSprite : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void setEffect(const EffectIcon* effect);  ///< null hides it

 private:
  engine::Ref<engine::Image> icon_;
  engine::Ref<engine::SceneObject> outline_, iconEffects_;  // marks, named as in the table of effects
  engine::Ref<engine::Text> durationText_;
};

/// Shows a unit's health, initiative, level, element and effects above it in a battle. It follows the unit without a
/// new layout. In the boss HUD it does not move.
class CharacterBillboard : public engine::Component {
 public:
  enum class ArrowType : std::int32_t { Advantage, Neutral, Disadvantage, None };

  void Bind(engine::Binding& bind) override;  ///< also reads "is3dPos" and "enemyColor" of the health bar
  void OnCreated() override;

  void setSpawner(CharacterSpawnController* spawner);
  CharacterSpawnController* getSpawner() const { return spawner_.Get(); }
  const std::shared_ptr<BattleEntity>& getCharacter() const { return character_; }
  void setHighlight(bool shown);
  /// Shows whether the chosen ability can target the unit, and how effective it is.
  void setArrow(ArrowType type);
  bool HasArrow() const;
  /// Called by the battle screen in each frame.
  void tick(float seconds, float speed);
  static inline bool showsStats = false;  ///< for testers

 private:
  void ShowStats();
  void ShowHealth();
  void ShowTurn(float seconds, float speed);
  void ShowEffects();
  void syncPosition();

  engine::Ref<engine::SceneObject> mainPanel_, highlightImage_, nameplate_;
  engine::Ref<engine::Image> healthBar_, burndownBar_, blockedBar_, initBar_, factorImage_, rankImage_, arrow_;
  engine::Ref<engine::Text> levelText_, attackOrderText_, healthText_, nameText_, debugText_;
  std::vector<engine::Ref<EffectSprite>> effectSprites_;
  bool is3dPos_ = true;
  engine::Color ownColor_, enemyColor_;  // colours of the health bar

  engine::Ref<CharacterSpawnController> spawner_;
  std::shared_ptr<BattleEntity> character_;
  float burndown_ = 0, initiative_ = 0;
  std::int32_t attackOrder_ = -1, shownHP_ = -1;
  std::uint32_t effectsVersion_ = ~0u;
};

}  // namespace corvane
