#pragma once

#include <vector>

#include "ui/controls/PanelBase.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Ability;
class AbilityPanelButton;
class TabButtonGroup;

/// Lists a hero's abilities and describes the selected one. Abilities that need ascension or a higher rank follow,
/// locked.
class AbilityPanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return true; }

 private:
  struct Entry {
    enum class Kind : std::int32_t { Own, FromEquipment, Artifact, NeedsArtifact, NeedsAscension, NeedsRank };
    std::shared_ptr<const Ability> ability;
    Kind kind;
    bool IsLocked() const { return kind >= Kind::NeedsArtifact; }
  };

  void AddOwnAbilities();
  void AddAscendedAbility();
  void AddAbilitiesOfRanks();
  std::string IconOf(const Entry& entry) const;  ///< empty if the ability's own icon is used
  void Describe(std::size_t index);
  std::string UpgradesOf(const Entry& entry) const;
  void ShowHelp(const Entry& entry);
  void OnUnlockClicked();
  void ShowCombatEffects() const;

  std::vector<Entry> abilities_;
  std::size_t lastSkillViewed_ = 0;  // kept when the hero changes, so that players can compare abilities

  engine::Ref<engine::Text> abilityNameText_, abilityDescText_, unlockHelper_;
  engine::Ref<engine::Button> showCombatEffects_, unlockButton_;
  std::vector<engine::Ref<AbilityPanelButton>> abilityPanelButtons_;
  engine::Ref<TabButtonGroup> heroInfoTabs_;  // tabs around this panel; one may lead to ascension
};

}  // namespace corvane
