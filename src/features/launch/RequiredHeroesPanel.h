#pragma once

#include <memory>
#include <string>
#include <vector>

#include "account/HeroRequirements.h"
#include "engine/Binding.h"

namespace engine {
class Text;
}

namespace corvane {

/// Shows which heroes a mission requires, and which heroes of the team would earn no experience.
class RequiredHeroesPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// Pass true for `isRed` after a launch has failed because of the requirements.
  void ShowHeroRequirements(HeroRequirements heroRequirements, bool isRed);
  bool MeetsHeroRequirements(const std::vector<std::shared_ptr<Character>>& selectedHeroes) const;
  /// Takes the heroes who would earn no experience.
  void ShowNoXP(const std::vector<std::shared_ptr<BattleEntity>>& heroes);
  void SetNoXPText(std::string text);

 private:
  void RefreshText();

  engine::Ref<engine::Text> textmesh_;
  std::string requirementText_, noXPText_;
  HeroRequirements heroRequirements_;
};

}  // namespace corvane
