/*
 * Finds the abilities a hero offers, shows a tab for each kind found and describes the selected
 * one. setCharacter runs SetUp for another hero, which hides tabs, picks type_ and opens or closes
 * the description; ShowAbility then fills in the texts. A tap changes type_ and goes through
 * ShowAbility and Open. The position of a tab is cast to AbilityType, so tabs and enum must keep
 * the same order.
 */
#include "features/heroes/LeaderAbilityTabControl.h"

#include <algorithm>

#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void LeaderAbilityTabControl::Bind(engine::Binding& bind) {
  using engine::Need;
  bind("leaderAbilityLabel", leaderAbilityLabel_, Need::Optional);
  bind("leaderAbilityButtonsContainer", leaderAbilityButtonsContainer_);
  ExpectTabs(leaderAbilityButtonsContainer_, {"leader", "crown", "crownJewel"});
  bind("leaderAbilityDescriptionContainer", leaderAbilityDescriptionContainer_);
  bind("leaderAbilityName", leaderAbilityName_);
  bind("leaderAbilityDescription", leaderAbilityDescription_);
  bind.Value("showLeaderAbilities", showsLeaderAbilities_, true);
  bind.Value("collapsable", collapsable_);
  bind.Value("defaultOpen", defaultOpen_, true);
  bind.Value("hidesSingleTab", hidesSingleTab_);
}

void LeaderAbilityTabControl::OnCreated() {
  leaderAbilityButtonsContainer_->onSelected.Add([this](const TabButton& chosen) {
    const auto& tabs = leaderAbilityButtonsContainer_->tabButtonList;
    const auto tab = std::ranges::find(tabs, &chosen, [](const auto& one) { return one.Get(); });
    OnTabTapped(static_cast<AbilityType>(tab - tabs.begin()));
  });
  SetUp();
}

// Needs a hero; callers test hero_ first. Leader abilities appear only when showsLeaderAbilities_
// is set.
Ability* LeaderAbilityTabControl::AbilityOf(AbilityType type) const {
  if (type == AbilityType::Leader) return showsLeaderAbilities_ ? hero_->getLeaderAbility() : nullptr;
  const auto abilities = type == AbilityType::Crown ? hero_->getEquipmentAbilities() : hero_->getJewelAbilities();
  const auto found = std::ranges::find_if(abilities, [this](const Ability* ability) {
    // Compares two truths: with the flag set, an ability needs at least one restriction; without
    // it, it must have none. The first match wins.
    return !ability->rules().ActivateRestrictions.empty() == showsLeaderAbilities_;
  });
  return found == abilities.end() ? nullptr : *found;
}

bool LeaderAbilityTabControl::SetUp() {
  int count = 0;
  const auto& tabs = leaderAbilityButtonsContainer_->tabButtonList;
  for (std::size_t i = tabs.size(); i-- > 0;) {  // backwards, so that the first available tab is selected
    const auto type = static_cast<AbilityType>(i);
    const bool has = hero_ && AbilityOf(type);
    SafeSetActive(tabs[i], has);
    if (!has) continue;
    ++count;
    type_ = type;
  }
  SafeSetActive(leaderAbilityLabel_, count > 0);
  // With one ability, 1 > 0 shows the tab, but 1 > 1 hides it if hidesSingleTab_ is set.
  SafeSetActive(leaderAbilityButtonsContainer_, count > (hidesSingleTab_ ? 1 : 0));
  // Follows the loop because Open highlights the tab of type_. Without a hero the description may
  // open too.
  Open(defaultOpen_ && (count > 0 || !hero_));
  return count > 0;
}

bool LeaderAbilityTabControl::setCharacter(std::shared_ptr<Character> hero, std::vector<std::int32_t> additionalLevels,
                                           bool force) {
  // Replaced even for the same hero, since the levels change the description; therefore
  // ShowAbility runs on each call.
  additionalLevels_ = std::move(additionalLevels);
  const bool isOther = hero != hero_ || force;
  if (isOther) hero_ = std::move(hero);
  if (isOther) hasAny_ = SetUp();
  ShowAbility();
  return hasAny_;
}

void LeaderAbilityTabControl::ShowAbility() {
  const Ability* ability = hero_ ? AbilityOf(type_) : nullptr;
  if (ability) {
    NullSafeSetText(leaderAbilityName_, ability->name());
    NullSafeSetText(leaderAbilityDescription_, ability->GetDescription(true, false, false, additionalLevels_));
  } else {
    NullSafeSetTextFromLoc(leaderAbilityName_, "label_leader_ability_none");
    NullSafeSetText(leaderAbilityDescription_, "");
  }
}

void LeaderAbilityTabControl::OnTabTapped(AbilityType type) {
  // Must be worked out before type_ changes; otherwise a tap on another tab would look like a
  // second tap on the open one and close it.
  const bool closes = collapsable_ && type == type_ && leaderAbilityDescriptionContainer_->ActiveSelf();
  type_ = type;
  if (hero_) ShowAbility();
  Open(!closes);
}

void LeaderAbilityTabControl::Open(bool open) {
  leaderAbilityDescriptionContainer_->SetActive(open);
  const auto& tabs = leaderAbilityButtonsContainer_->tabButtonList;
  for (std::size_t i = 0; i < tabs.size(); ++i)
    tabs[i]->ConfigureVisibleButtonImage(open && type_ == static_cast<AbilityType>(i));
}

}  // namespace corvane
