#pragma once

#include <string>
#include <vector>

#include "battle/effects/EffectType.h"
#include "engine/Routine.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class BattleEntity;

/// An effect with icon and name, and its description if there is room.
class CombatEffectVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEffect(EffectType type);

 private:
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> name_, desc_;
  engine::Ref<engine::SceneObject> empowered_;
};

/// Opens a description when tapped.
class CombatEffectCell : public CombatEffectVis {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetEffect(EffectType type);

 private:
  engine::Ref<engine::Button> button_;
  EffectType type_ = EffectType::None;
};

/// "CombatEffectInfoDialog": the description of one effect.
class CombatEffectDetailedInfo : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEffect(EffectType type) { effect_->SetEffect(type); }

 private:
  engine::Ref<CombatEffectVis> effect_;
};

/// The effects of a category, active ones first.
class CombatEffectTab : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::string displayCategory;  ///< name in the table of effects

 private:
  friend class CombatEffectDialog;
  engine::Ref<engine::SceneObject> activeTitle_, inactiveTitle_;
  engine::Ref<engine::SceneObject> activeContainer_, inactiveContainer_;
};

/// "CombatEffects": all effects by category, active ones first. Outside of battles, the caller sets the active ones:
///
///   Director().PushDialogWithKey("CombatEffects", [hero](CombatEffectDialog& dialog) {
///     dialog.AddActiveEffectsForCharacter(*hero);
///     dialog.show();
///   });
class CombatEffectDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

  void ClearEffects() { activeEffects_.clear(); }
  void AddActiveEffectsForCharacter(const BattleEntity& unit);
  void show();

  static bool CanShowEffect(EffectType type);
  /// Returns the visible effects on the unit without duplicates, in the order of the dialog.
  static std::vector<EffectType> EffectsOf(const BattleEntity& unit);

 private:
  static void AddTo(std::vector<EffectType>& effects, EffectType type);
  engine::Routine Fill();

  std::vector<engine::Ref<CombatEffectTab>> tabs_;
  engine::Prototype<CombatEffectCell> cell_;
  std::vector<EffectType> activeEffects_;  // without duplicates, sorted by name in reverse
};

/// Opens the effects on all units of the battle and turns autoplay off.
class CombatEffectsButton : public engine::Component {
 public:
  void OnCreated() override;
};

/// Opens the abilities of all heroes in the battle. Hidden if there is no such dialog.
class HeroesInfoButton : public engine::Component {
 public:
  void OnCreated() override;
};

}  // namespace corvane
