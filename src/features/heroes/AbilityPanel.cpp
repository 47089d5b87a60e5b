#include "features/heroes/AbilityPanel.h"

#include <algorithm>

#include "account/items/Equipment.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "battleview/hud/AbilityPanelButton.h"
#include "battleview/hud/CombatEffectDialog.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/BarracksPanels.h"
#include "foundation/Localized.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemLevels.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AbilityPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("abilityNameText", abilityNameText_);
  bind("abilityDescText", abilityDescText_);
  bind("abilityPanelButtons", abilityPanelButtons_);
  bind("showCombatEffects", showCombatEffects_, Optional);
  bind("unlockHelper", unlockHelper_, Optional);
  bind("unlockButton", unlockButton_, Optional);
  bind("heroInfoTabs", heroInfoTabs_, Optional);
}

void AbilityPanel::OnCreated() {
  for (std::size_t i = 0; i < abilityPanelButtons_.size(); ++i)
    abilityPanelButtons_[i]->Object().GetOrAdd<engine::Button>().onClick.Add([this, i] { Describe(i); });
  if (showCombatEffects_) showCombatEffects_->onClick.Add([this] { ShowCombatEffects(); });
  if (unlockButton_) unlockButton_->onClick.Add([this] { OnUnlockClicked(); });
}

void AbilityPanel::setCharacter(std::shared_ptr<Character> hero) {
  if (!hero) return;
  PanelBase::setCharacter(std::move(hero));
  abilities_.clear();
  AddOwnAbilities();
  AddAscendedAbility();
  AddAbilitiesOfRanks();
  for (std::size_t i = 0; i < abilityPanelButtons_.size(); ++i) {
    AbilityPanelButton& button = *abilityPanelButtons_[i];
    button.Object().SetActive(i < abilities_.size());
    if (i < abilities_.size())
      button.setAbility(*abilities_[i].ability, abilities_[i].IsLocked(), IconOf(abilities_[i]));
  }
  const auto preview = std::ranges::find(abilities_, Entry::Kind::NeedsAscension, &Entry::kind);
  if (lastSkillViewed_ >= abilities_.size())
    lastSkillViewed_ = preview == abilities_.end() ? 0 : static_cast<std::size_t>(preview - abilities_.begin());
  Describe(lastSkillViewed_);
}

void AbilityPanel::AddOwnAbilities() {
  const Character& hero = *currentCharacter_;
  const Ability* artifactAbility = hero.GetArtifactAbility();
  const auto kindOf = [&](const Ability& ability) {
    if (&ability == artifactAbility)
      return hero.IsArtifactEquipped ? Entry::Kind::Artifact : Entry::Kind::NeedsArtifact;
    return ability.source == Ability::Source::Xml ? Entry::Kind::Own : Entry::Kind::FromEquipment;
  };
  for (const bool passive : {false, true})
    for (const auto& ability : hero.Abilities)
      if (ability->rules().ShowInAbilityPanel && ability->passive == passive)
        abilities_.push_back({ability, kindOf(*ability)});
}

void AbilityPanel::AddAscendedAbility() {
  const Character& hero = *currentCharacter_;
  if (!hero.CanBeAscended()) return;
  // "ability,3" means that the third ability of the ascended form is new.
  const auto hint = Split(hero.EntityData().ascendHint, ',');
  if (hint.size() < 2 || hint[0] != "ability") return;
  const auto number = ParseInteger<std::int32_t>(hint[1]);
  if (!number || *number < 1) return;
  const auto ascended = Character::factoryBaseCharacterWithLevel(
      hero.BaseXMLName, {.stars = hero.Stars, .level = hero.Level(), .rank = hero.Rank, .ascended = true});
  if (!ascended || *number > std::ssize(ascended->Abilities)) return;
  // The pointer keeps the ability's hero alive.
  const auto& ability = ascended->Abilities[static_cast<std::size_t>(*number - 1)];
  abilities_.push_back({std::shared_ptr<const Ability>(ascended, ability.get()), Entry::Kind::NeedsAscension});
}

void AbilityPanel::AddAbilitiesOfRanks() {
  Character& hero = *currentCharacter_;
  const auto& additions = hero.EntityData().rankAbilityAdditions;  // from rank 2
  for (auto i = static_cast<std::size_t>(std::max(hero.Rank - 1, 0)); i < additions.size(); ++i)
    for (const std::string& file : additions[i]) {
      const auto rules = Definitions::Load<AbilityXML>(file);
      if (!rules || std::ranges::count(hero.AbilityExclusions, rules->AIName)) continue;
      const auto index = static_cast<std::int32_t>(abilities_.size());
      abilities_.push_back({std::make_shared<const Ability>(rules, hero, 0, index), Entry::Kind::NeedsRank});
    }
}

std::string AbilityPanel::IconOf(const Entry& entry) const {
  if (entry.kind == Entry::Kind::FromEquipment) return entry.ability->rules().Icon;
  if (entry.kind != Entry::Kind::Artifact) return {};
  for (const auto& piece : currentCharacter_->GetEquipment())
    if (piece && piece->IsArtifact()) return piece->GetImageName();
  return {};
}

void AbilityPanel::Describe(std::size_t index) {
  const bool hasAny = index < abilities_.size();
  SafeSetActive(abilityNameText_, hasAny);
  SafeSetActive(abilityDescText_, hasAny);
  SafeSetActive(unlockHelper_, false);
  SafeSetActive(unlockButton_, false);
  for (std::size_t i = 0; i < abilityPanelButtons_.size(); ++i) abilityPanelButtons_[i]->SetHighlighted(i == index);
  if (!hasAny) return;
  lastSkillViewed_ = index;
  const Entry& entry = abilities_[index];
  NullSafeSetText(abilityNameText_, entry.ability->name());
  NullSafeSetText(abilityDescText_, entry.ability->GetDescription(true, true, true) + '\n' + UpgradesOf(entry));
  ShowHelp(entry);
}

std::string AbilityPanel::UpgradesOf(const Entry& entry) const {
  const Ability& ability = *entry.ability;
  const auto& upgrades = ability.rules().Upgrades;
  if (!upgrades) return {};
  auto count = static_cast<std::int32_t>(upgrades->size());
  if (ability.source == Ability::Source::Jewel)
    count = std::min(count, getMaxLevelForJewelOfStars(ability.sourceStars, QxEquipment_JewelType::Ability) - 1);
  if (ability.source == Ability::Source::Equipment)
    count = std::min(count, getMaxLevelForEquipmentOfStars(ability.sourceStars, QxEquipment_SlotType::crown) - 1);
  std::string lines;
  for (std::int32_t i = 0; i < count; ++i) {
    const bool has = !entry.IsLocked() && i < ability.upgradeLevel;
    lines += '\n' + Localized(has ? "ability_upgrade_upgraded" : "ability_upgrade_not_upgraded",
                              {i + 2, (*upgrades)[static_cast<std::size_t>(i)]->getName()});
  }
  return lines;
}

// --- locked abilities ---

void AbilityPanel::ShowHelp(const Entry& entry) {
  if (!entry.IsLocked()) return;
  const auto leadsToAscension = [](const auto& tab) { return tab && tab->tabData == "ascend" && tab->Interactable(); };
  std::string key = "barracks_ability_panel_unlock_help_";
  bool leadsOn = false;
  if (entry.kind == Entry::Kind::NeedsArtifact) {
    key += "artifact";
    leadsOn = CanOpenScreenFor(*currentCharacter_, "Equipment");
  } else if (entry.kind == Entry::Kind::NeedsAscension) {
    key += "ascend";
    leadsOn = heroInfoTabs_ && std::ranges::any_of(heroInfoTabs_->tabButtonList, leadsToAscension);
  } else {
    key += "rank";
  }
  SafeSetActive(unlockHelper_, true);
  NullSafeSetTextFromLoc(unlockHelper_, key + "_desc");
  SafeSetActive(unlockButton_, leadsOn);
  if (engine::Text* caption = leadsOn ? GetTextLabel(unlockButton_) : nullptr)
    caption->SetText(Localized(key + "_button"));
}

void AbilityPanel::OnUnlockClicked() {
  if (lastSkillViewed_ >= abilities_.size()) return;
  if (abilities_[lastSkillViewed_].kind == Entry::Kind::NeedsAscension)
    return heroInfoTabs_->setSelectedByData("ascend");
  ScreenDirector::Director().PushScreenWithKey("Equipment", [hero = currentCharacter_](IEquipmentScreen& screen) {
    screen.InitializeEquipmentScreenWithStringData(hero->uniqueID.ToString() + "|artifacts",
                                                   QxEquipment_SlotType::none);
  });
}

void AbilityPanel::ShowCombatEffects() const {
  ScreenDirector::Director().PushDialogWithKey("CombatEffects", [hero = currentCharacter_](CombatEffectDialog& dialog) {
    if (hero) dialog.AddActiveEffectsForCharacter(*hero);
    dialog.show();
  });
}

}  // namespace corvane
