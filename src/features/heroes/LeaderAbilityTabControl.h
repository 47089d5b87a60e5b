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

/// What a hero does for the whole team: as its leader, with its crown, or with the jewel in it. One shows at a time,
/// behind up to three tabs.
class LeaderAbilityTabControl : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// The levels are those of the same crown on others of the team. False when there is nothing to show. The hero of
  /// before keeps the tab that the player chose, unless forced.
  bool setCharacter(std::shared_ptr<Character> hero, std::vector<std::int32_t> additionalLevels, bool force);

 private:
  enum class AbilityType : std::int32_t { Leader, Crown, CrownJewel };  ///< in the order of the tabs
  /// Null when the hero has none of them.
  Ability* AbilityOf(AbilityType type) const;
  bool SetUp();
  void OnTabTapped(AbilityType type);
  void Open(bool open);
  void ShowAbility();

  std::shared_ptr<Character> hero_;
  std::vector<std::int32_t> additionalLevels_;
  bool hasAny_ = false;
  AbilityType type_ = AbilityType::Leader;
  bool showsLeaderAbilities_ = true;  ///< those that only work as leader, or else the others
  bool collapsable_ = false;
  bool defaultOpen_ = true;
  bool hidesSingleTab_ = false;

  engine::Ref<engine::SceneObject> leaderAbilityLabel_, leaderAbilityDescriptionContainer_;
  engine::Ref<TabButtonGroup> leaderAbilityButtonsContainer_;
  engine::Ref<engine::Text> leaderAbilityName_, leaderAbilityDescription_;
};

}  // namespace corvane
