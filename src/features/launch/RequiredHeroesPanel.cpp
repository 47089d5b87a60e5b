#include "features/launch/RequiredHeroesPanel.h"

#include <algorithm>

#include "account/FeatureManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"

namespace corvane {

void RequiredHeroesPanel::Bind(engine::Binding& bind) { bind("textmesh", textmesh_); }

void RequiredHeroesPanel::ShowHeroRequirements(HeroRequirements heroRequirements, bool isRed) {
  heroRequirements_ = std::move(heroRequirements);
  requirementText_ = heroRequirements_.HasRequirements() ? heroRequirements_.BuildHeroPanelString(isRed) : "";
  RefreshText();
}

bool RequiredHeroesPanel::MeetsHeroRequirements(const std::vector<std::shared_ptr<Character>>& selectedHeroes) const {
  return heroRequirements_.HasMetRequirements(selectedHeroes, BusyContext::None);
}

void RequiredHeroesPanel::ShowNoXP(const std::vector<std::shared_ptr<BattleEntity>>& heroes) {
  const auto isOf = [](ElementType element) {
    return [element](const auto& hero) { return hero && hero->Element == element; };
  };
  const auto isMortal = [](const auto& hero) {
    return hero && hero->Element != ElementType::Shadow && hero->Element != ElementType::Ethereal;
  };
  std::string text;
  if (std::ranges::any_of(heroes, isOf(ElementType::Shadow))) text += Localized("mission_launch_no_xp_shadow") + '\n';
  if (std::ranges::any_of(heroes, isOf(ElementType::Ethereal)))
    text += Localized("mission_launch_no_xp_ethereal") + '\n';
  if (std::ranges::any_of(heroes, isMortal)) text += Localized("mission_launch_no_xp_non_shadow") + '\n';
  SetNoXPText(std::move(text));
}

void RequiredHeroesPanel::SetNoXPText(std::string text) {
  noXPText_ = std::move(text);
  RefreshText();
}

void RequiredHeroesPanel::RefreshText() {
  std::string text = requirementText_ + noXPText_;
  if (const auto last = text.rfind('\n'); last != std::string::npos) text.erase(last, 1);  // remove the last line break
  Object().SetActive(!text.empty());
  textmesh_->SetText(std::move(text));
}

}  // namespace corvane
