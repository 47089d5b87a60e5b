#include "battleview/hud/AIHintPanels.h"

#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterAIHints.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::string Marked(const std::string& name, bool selected) { return selected ? name + "\nX" : name; }

}  // namespace

// --- abilities ---

void AbilityLockPanel::Bind(engine::Binding& bind) {
  for (std::size_t i = 1; i < buttons_.size(); ++i) bind("Ability" + std::to_string(i + 1), buttons_[i]);
}

void AbilityLockPanel::OnCreated() {
  for (std::size_t i = 1; i < buttons_.size(); ++i) buttons_[i]->onClick.Add([this, i] { clickedAbility(i); });
}

void AbilityLockPanel::setCharacter(std::shared_ptr<Character> hero) {
  hero_ = std::move(hero);
  for (std::size_t i = 1; i < buttons_.size(); ++i) ShowButton(i);
}

void AbilityLockPanel::ShowButton(std::size_t index) {
  const bool has = hero_ && index < hero_->Abilities.size();
  SafeSetActive(buttons_[index], has);
  if (!has) return;
  const bool isLocked = CharacterAIHints::Of(hero_->uniqueID).abilityLocks[index];
  if (engine::Text* label = GetTextLabel(buttons_[index]))
    label->SetText(Marked(hero_->Abilities[index]->name(), isLocked));
}

void AbilityLockPanel::clickedAbility(std::size_t index) {
  if (!hero_) return;
  bool& isLocked = CharacterAIHints::Of(hero_->uniqueID).abilityLocks.at(index);
  isLocked = !isLocked;
  ShowButton(index);
}

// --- targets ---

void FocusTargetButton::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("button", button_);
  bind("NameText", nameText_);
  bind("StarsText", starsText_, Optional);
  bind("LevelText", levelText_, Optional);
  bind("FactorImage", factorImage_, Optional);
}

void FocusTargetButton::setCharacter(std::shared_ptr<Character> character) {
  character_ = std::move(character);
  Object().SetActive(character_ != nullptr);
  if (!character_) return;
  NullSafeSetTextFromLoc(starsText_, "label_number", {character_->Stars});
  NullSafeSetTextFromLoc(levelText_, "label_number", {character_->Level()});
  SafeSetSpriteAsync(factorImage_, "shared-dynamic",
                     "levelBadge" + std::string(convertToString(character_->Element, elementNames)));
  setSelected(false);
}

void FocusTargetButton::setSelected(bool selected) {
  if (character_) NullSafeSetText(nameText_, Marked(character_->LocalizedName(), selected));
}

void FocusTargetPanel::Bind(engine::Binding& bind) {
  for (std::size_t i = 0; i < buttons_.size(); ++i) bind("Char" + std::to_string(i + 1), buttons_[i]);
}

void FocusTargetPanel::OnCreated() {
  for (const auto& button : buttons_)
    button->GetButton().onClick.Add([this, &button] {
      if (button->GetCharacter()) clickedCharacter(*button->GetCharacter());
    });
}

void FocusTargetPanel::configure(std::size_t teamSize) {
  for (std::size_t i = 0; i < buttons_.size(); ++i) {
    SafeSetActive(buttons_[i], i < teamSize);
    buttons_[i]->setSelected(false);
  }
}

void FocusTargetPanel::setTeam(const Team& team) {
  for (std::size_t i = 0; i < std::min(buttons_.size(), team.size()); ++i) buttons_[i]->setCharacter(team[i]);
}

void FocusTargetPanel::setCharacter(std::shared_ptr<Character> hero) {
  hero_ = std::move(hero);
  ShowSelection();
}

void FocusTargetPanel::ShowSelection() {
  const QxGukey focus = hero_ ? CharacterAIHints::Of(hero_->uniqueID).focusTargetID : QxGukey();
  for (const auto& button : buttons_)
    if (const auto& character = button->GetCharacter()) button->setSelected(character->uniqueID == focus);
}

void FocusTargetPanel::clickedCharacter(const Character& character) {
  if (!hero_) return;
  QxGukey& focus = CharacterAIHints::Of(hero_->uniqueID).focusTargetID;
  focus = focus == character.uniqueID ? QxGukey() : character.uniqueID;
  ShowSelection();
}

}  // namespace corvane
