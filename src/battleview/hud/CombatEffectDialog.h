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

/// An effect by its icon and name, and where there is room, what it does.
class CombatEffectVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEffect(EffectType type);

 private:
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> name_, desc_;
  engine::Ref<engine::SceneObject> empowered_;
};

/// One that tells more when it is tapped.
class CombatEffectCell : public CombatEffectVis {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetEffect(EffectType type);

 private:
  engine::Ref<engine::Button> button_;
  EffectType type_ = EffectType::None;
};

/// "CombatEffectInfoDialog": what one effect does.
class CombatEffectDetailedInfo : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEffect(EffectType type) { effect_->SetEffect(type); }

 private:
  engine::Ref<CombatEffectVis> effect_;
};

/// The effects of one category: those that lie on somebody, and all others.
class CombatEffectTab : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::string displayCategory;  ///< as the table of effects calls it

 private:
  friend class CombatEffectDialog;
  engine::Ref<engine::SceneObject> activeTitle_, inactiveTitle_;
  engine::Ref<engine::SceneObject> activeContainer_, inactiveContainer_;
};

/// "CombatEffects": all effects by category, those of the battle first. Outside battles whoever opens it says whose:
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
  /// Those that lie on it and can be shown, each once, in the order of the dialog.
  static std::vector<EffectType> EffectsOf(const BattleEntity& unit);
  const std::vector<EffectType>& ActiveEffects() const { return activeEffects_; }

 private:
  static void AddTo(std::vector<EffectType>& effects, EffectType type);
  engine::Routine Fill();

  std::vector<engine::Ref<CombatEffectTab>> tabs_;
  engine::Prototype<CombatEffectCell> cell_;
  std::vector<EffectType> activeEffects_;  // each once, by name, from the end of the alphabet
};

/// On the battle's screen: what lies on the units? The AI does not go on meanwhile.
class CombatEffectsButton : public engine::Component {
 public:
  void OnCreated() override;
};

/// The same for what the heroes of both sides can do; hidden while there is no such dialog.
class HeroesInfoButton : public engine::Component {
 public:
  void OnCreated() override;
};

}  // namespace corvane
