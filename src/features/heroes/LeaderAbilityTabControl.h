#pragma once

#include <memory>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Text;
}

namespace corvane {

class Ability;
class Character;
class TabButtonGroup;

/// Shows what a hero does for the whole team: the leader ability, and the abilities of the crown and its jewel. Up to
/// three tabs switch between them.
class LeaderAbilityTabControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// `additionalLevels` are the levels of the same crown on other heroes of the team. Returns false if there is no
  /// ability to show. The selected tab is kept for the same hero, unless `force` is set.
  bool setCharacter(std::shared_ptr<Character> hero, std::vector<std::int32_t> additionalLevels, bool force);

 private:
  enum class AbilityType : std::int32_t { Leader, Crown, CrownJewel };  ///< in the order of the tabs
  /// Returns null if the hero has no such ability.
  Ability* AbilityOf(AbilityType type) const;
  bool SetUp();
  void OnTabTapped(AbilityType type);
  void Open(bool open);
  void ShowAbility();

  std::shared_ptr<Character> hero_;
  std::vector<std::int32_t> additionalLevels_;
  bool hasAny_ = false;
  AbilityType type_ = AbilityType::Leader;
  bool showsLeaderAbilities_ = true;  ///< shows abilities that only work as leader, otherwise all others
  bool collapsable_ = false;
  bool defaultOpen_ = true;
  bool hidesSingleTab_ = false;

  engine::Ref<engine::SceneObject> leaderAbilityLabel_, leaderAbilityDescriptionContainer_;
  engine::Ref<TabButtonGroup> leaderAbilityButtonsContainer_;
  engine::Ref<engine::Text> leaderAbilityName_, leaderAbilityDescription_;
};

}  // namespace corvane
