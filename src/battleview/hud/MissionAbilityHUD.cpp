/*
 * Shows the abilities of the selected unit as buttons, with a description panel that fades in and
 * out, and optionally the frame rate. setCharacter picks and orders the abilities and configures
 * the buttons; a tap comes back through onTapped to clickedAbility, which opens the description
 * and requests the ability by an event. The panel's state is the remaining time left_ and the
 * ability described_, which CloseDescription resets together. tick has to be called regularly,
 * since it counts down the time and sets the opacity.
 */
#include "battleview/hud/MissionAbilityHUD.h"

#include <algorithm>

#include "account/items/Equipment.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Need;
// In seconds. Both fades are part of the panel time, so the text is fully visible for 6.25 s.
constexpr float panelTime = 7, panelFadeIn = 0.25f, panelFadeOut = 0.5f;

// Buttons are reused for other units, so the icon of the previous ability must not remain while
// the new one loads.
const SpriteOptions hiddenMeanwhile{.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true};

/// Abilities of equipment show its picture.
void ShowIcon(const engine::Ref<engine::Image>& image, const Ability& ability) {
  // The parent need not be a Character; in that case the icon from the ability's own rules is
  // used. The same happens if no equipped artifact has a picture.
  const auto* hero = dynamic_cast<const Character*>(&ability.parent());
  if (hero && hero->IsArtifactEquipped && hero->GetArtifactAbility() == &ability)
    for (const auto& piece : hero->GetEquipment())
      if (piece && piece->IsArtifact() && !piece->GetImageName().empty())
        return SafeSetSpriteAsync(image, "atlas-equipment", piece->GetImageName(), hiddenMeanwhile);
  SafeSetSpriteAsync(image, ability.source == Ability::Source::Xml ? "atlas-skills" : "atlas-equipment",
                     ability.rules().Icon, hiddenMeanwhile);
}

}  // namespace

// --- abilities ---

void MissionAbilityHUDButton::Bind(engine::Binding& bind) {
  bind("button", button_);
  bind("skillIcon", skillIcon_);
  bind("selectedOverlay", selectedOverlay_, Need::Optional);
  bind("specialIconOverlay", specialIconOverlay_, Need::Optional);
  bind("cooldownOverlay", cooldownOverlay_, Need::Optional);
  bind("passiveMark", passiveMark_, Need::Optional);
  bind("cooldownText", cooldownText_, Need::Optional);
}

void MissionAbilityHUDButton::OnCreated() {
  button_->onClick.Add([this] { onTapped(*this); });
}

void MissionAbilityHUDButton::configure(const Ability* ability, std::int32_t cooldownRemaining, bool isSilenced,
                                        bool isBasic) {
  ability_ = ability;
  // Without an ability the button is hidden, and the null in ability_ makes clickedAbility ignore
  // it.
  Object().SetActive(ability);
  if (!ability) return;
  // The basic ability has no cooldown and ignores silence. Another one with 2 turns remaining is
  // blocked and shows "2".
  const bool cools = !isBasic && ability->cooldown() > 0 && cooldownRemaining > 0;
  canBeUsed_ = isBasic || (ability->isSelectable() && !isSilenced && !cools);
  const bool rests = ability->leaderOnly && !ability->parent().IsLeader;  // only works for leaders
  ShowIcon(skillIcon_, *ability);
  SafeSetActive(passiveMark_, ability->passive);
  SafeSetActive(specialIconOverlay_, isSilenced && !isBasic && !ability->passive);
  // A passive ability is not dimmed by silence, only while it cools down or if its unit is not the
  // leader it requires. Others are dimmed whenever they cannot be used.
  SafeSetActive(cooldownOverlay_, ability->passive ? rests || cools : !canBeUsed_);
  SafeSetActive(cooldownText_, cools);
  NullSafeSetText(cooldownText_, std::to_string(cooldownRemaining));
  setSelected(false);
}

// Relies on canBeUsed_, so configure must run first. A blocked ability is never marked as
// selected.
void MissionAbilityHUDButton::setSelected(bool selected) { SafeSetActive(selectedOverlay_, selected && canBeUsed_); }

// --- panel ---

void MissionAbilityHUD::Bind(engine::Binding& bind) {
  bind("abilityButtons", abilityButtons_, Need::Required, 5);
  bind("abilityDescriptionPanel", abilityDescriptionPanel_);
  bind("abilityNameText", abilityNameText_);
  bind("abilityDescText", abilityDescText_);
  bind("characterNameText", characterNameText_, Need::Optional);
  bind("fpsText", fpsText_, Need::Optional);
}

void MissionAbilityHUD::OnCreated() {
  // Must be read before FitDescription first changes the size. Read later, the limit could only
  // shrink from text to text.
  widestDescription_ = abilityDescriptionPanel_->Object().GetPlace().size.x;
  CloseDescription();
  fps_.ResumeTracking();
  for (const auto& button : abilityButtons_)
    button->onTapped.Add([this](MissionAbilityHUDButton& tapped) { clickedAbility(tapped); });
}

void MissionAbilityHUD::setCharacter(std::shared_ptr<BattleEntity> unit, std::span<const std::int32_t> cooldowns) {
  // Comes before the change of unit, since described_ points to an ability of the old one.
  CloseDescription();
  unit_ = std::move(unit);
  // False for null too, so the panel is hidden both without a unit and for opponents.
  const bool isOurs = unit_ && !BattleEntity::IsSameTeam(unit_->teamType, TeamType::Opponent);
  Object().SetActive(isOurs);
  if (!isOurs) return;
  if (const auto hero = std::dynamic_pointer_cast<Character>(unit_))
    NullSafeSetText(characterNameText_, hero->LocalizedName());
  std::vector<std::pair<const Ability*, std::int32_t>> shown;
  // Usable abilities come before passive ones, so passive ones are the first to be cut off if
  // there are too few buttons. Cooldowns are matched by the position in the unit's full list, not
  // by the button; where none is passed, the ability's own value counts.
  for (const bool passive : {false, true})
    for (std::size_t i = 0; i < unit_->Abilities.size(); ++i)
      if (const Ability& ability = *unit_->Abilities[i]; ability.passive == passive && ability.rules().ShowInCombat)
        shown.emplace_back(&ability, i < cooldowns.size() ? cooldowns[i] : ability.cooldownRemaining);
  // Cuts the list or fills it up with null. With 5 buttons and 3 abilities, the last two buttons
  // are hidden. The first entry is treated as the basic ability.
  shown.resize(abilityButtons_.size());
  for (std::size_t i = 0; i < shown.size(); ++i)
    abilityButtons_[i]->configure(shown[i].first, shown[i].second, unit_->IsSilenced, i == 0);
  abilityButtons_.front()->setSelected(true);
}

void MissionAbilityHUD::clickedAbility(MissionAbilityHUDButton& button) {
  const Ability* ability = button.GetAbility();
  if (!ability) return;
  // Tapping a blocked ability still explains it, but leaves the selection as it was.
  if (button.CanBeUsed())
    for (const auto& other : abilityButtons_) other->setSelected(other == &button);
  const bool isNew = std::exchange(described_, ability) != ability;
  // A second tap on the same ability restarts the time just after the fade-in: at 6.75 s the
  // opacity is already 1, so the panel does not flicker.
  left_ = isNew ? panelTime : panelTime - panelFadeIn;
  abilityDescriptionPanel_->Object().SetActive(true);
  // Sets the opacity at once, so a new description does not appear for a moment with the opacity
  // of the last one.
  tick(0);
  NullSafeSetText(abilityNameText_, ability->name());
  NullSafeSetText(abilityDescText_, ability->GetDescription(true, false, false));
  // Measures the texts and therefore has to follow both assignments.
  FitDescription();
  // The first button counts as usable even if its ability is not selectable, so this is checked
  // separately before the request.
  if (button.CanBeUsed() && ability->isSelectable())
    EventManager::Fire(CharacterRequestUseAbilityMessage(unit_->uniqueID, ability->indexID));
}

/// Fits the width to the longest line, up to the width in the template.
void MissionAbilityHUD::FitDescription() {
  constexpr float edges = 44;
  const float line = std::max(abilityNameText_->PreferredSize().x, abilityDescText_->PreferredSize().x);
  // With a limit of 400, a line of 300 gives a width of 344, while a line of 380 is held at 400.
  abilityDescriptionPanel_->Object().SetSize({std::min(line + edges, widestDescription_), 0});
}

void MissionAbilityHUD::CloseDescription() {
  // A negative time means closed, and tick then leaves the panel alone. Clearing described_ lets
  // the same ability fade in again at the next tap.
  left_ = -1;
  described_ = nullptr;
  abilityDescriptionPanel_->Object().SetActive(false);
}

void MissionAbilityHUD::ShowFrameRate(float seconds) {
  constexpr float interval = 0.5f;
  // Measured at each call, but written only every half second to keep the number readable.
  fps_.Update();
  if ((untilNextRate_ -= seconds) > 0) return;
  untilNextRate_ = interval;
  const int rate = TruncateToInt32(fps_.runningAverage());
  NullSafeSetText(fpsText_, std::to_string(rate));
  // Not protected against null; tick calls this method only if the text exists. The rate is
  // truncated, so 29.9 still counts as below 30.
  fpsText_->SetColor(rate < 10   ? engine::Color{255, 80, 80, 255}
                     : rate < 30 ? engine::Color{255, 220, 70, 255}
                                 : engine::Color{90, 230, 90, 255});
}

void MissionAbilityHUD::tick(float seconds) {
  if (fpsText_) ShowFrameRate(seconds);
  if (left_ < 0) return;
  left_ -= seconds;
  if (left_ < 0) return CloseDescription();
  // The smallest value wins. With 6.9 s left the fade-in gives 0.4, with 3 s left the limit of 1
  // applies, and with 0.2 s left the fade-out gives 0.4.
  abilityDescriptionPanel_->SetOpacity(std::min({1.0f, (panelTime - left_) / panelFadeIn, left_ / panelFadeOut}));
}

}  // namespace corvane
