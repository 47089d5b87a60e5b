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

/// Says which heroes a mission demands, and who of the team would learn nothing there.
class RequiredHeroesPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// In red once a launch has failed for them.
  void ShowHeroRequirements(HeroRequirements heroRequirements, bool isRed);
  bool MeetsHeroRequirements(const std::vector<std::shared_ptr<Character>>& selectedHeroes) const;
  /// Those who would earn no experience.
  void ShowNoXP(const std::vector<std::shared_ptr<BattleEntity>>& heroes);
  void SetNoXPText(std::string text);

 private:
  void RefreshText();

  engine::Ref<engine::Text> textmesh_;
  std::string requirementText_, noXPText_;
  HeroRequirements heroRequirements_;
};

}  // namespace corvane
