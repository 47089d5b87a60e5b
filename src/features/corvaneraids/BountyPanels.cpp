/*
 * Displays the constraints of a bounty, with one widget copied from a template for each. The
 * panel's `Init` replaces the old widgets and gives each new one its constraint; later, `Check`
 * tests a team, updates the check mark and stores the answer. The rarity picker is independent of
 * this and shows the label that belongs to a quality.
 */
#include "features/corvaneraids/BountyPanels.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Tween.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/ToolTipXController.h"

namespace corvane {

using engine::Need;

void CorvaneRaidBountyConstraint_UI::Bind(engine::Binding& bind) {
  bind("checkMark", checkMark_, Need::Optional);
  bind("selectedFrame", selectedFrame_, Need::Optional);
  bind("mainSprite", mainSprite_);
  bind("subText", subText_);
  bind("tooltip", tooltip_, Need::Optional);
  bind.Action(
      "onClick", [this] { onClick(); }, Need::Optional);
}

void CorvaneRaidBountyConstraint_UI::Init(BountyConstraint constraint) {
  using enum ConstraintType;
  constraint_ = std::move(constraint);
  isChecked_ = false;
  SafeSetActive(checkMark_, false);
  SetSelected(false);
  for (const ConstraintType type : {Element, Faction, Role}) {
    // The first requirement among element, faction and role decides the picture, so element and
    // role together show the element. If it has no icon in the table, the picture stays unchanged
    // and the others are not tried.
    if (!constraint_.Asks(type)) continue;
    if (const Row icon = GameData::Current().corvaneRaidIconData.Find(LowerCase(constraint_.Value(type))))
      SafeSetSpriteAsync(mainSprite_, icon.GetOr("imgBundle", ""), icon.GetOr("imgName", ""));
    break;
  }
  // There is room for one value, so rank takes precedence over stars. The tooltip lists all
  // requirements.
  SafeSetActive(subText_, constraint_.Asks(EvoRank) || constraint_.Asks(EvoStar));
  if (constraint_.Asks(EvoRank))
    NullSafeSetTextFromLoc(subText_, "corvane_raid_constraint_rank", {constraint_.Value(EvoRank)});
  else if (constraint_.Asks(EvoStar))
    NullSafeSetTextFromLoc(subText_, "corvane_raid_constraint_star", {constraint_.Value(EvoStar)});
  SafeRequest(tooltip_, constraint_.Text());
}

bool CorvaneRaidBountyConstraint_UI::Check(const BountyCheck::Heroes& heroes, BountyCheck& check) {
  // Call this once per widget for each `check`, because a constraint that is met uses up a hero.
  // The old state is kept so that the animation plays only when the constraint becomes met, not on
  // each refresh.
  const bool wasChecked = std::exchange(isChecked_, check.Meets(constraint_, heroes));
  SafeSetActive(checkMark_, isChecked_);
  if (isChecked_ && !wasChecked)
    if (auto* animation = Object().Get<engine::TweenAnimation>()) animation->GetTween().Restart();
  return isChecked_;
}

void CorvaneRaidBountyConstraint_UI::SetSelected(bool selected) { SafeSetActive(selectedFrame_, selected); }

void CorvaneRaidBounty_UI::Bind(engine::Binding& bind) {
  bind("constraintParent", constraintParent_);
  bind("constraintTemplate", widget_);
}

void CorvaneRaidBounty_UI::Init(const std::vector<QxCorvaneRaid_Constraint>& its) {
  constraintParent_->DestroyChildren();
  constraints.clear();
  // Equal constraints get a widget each, in the given order, so the number of widgets equals the
  // number of constraints.
  for (const QxCorvaneRaid_Constraint& constraint : its) {
    CorvaneRaidBountyConstraint_UI& widget = widget_.Copy(constraintParent_.Get());
    // Switched on explicitly, so the template itself may be inactive.
    widget.Object().SetActive(true);
    widget.Init(BountyConstraint(constraint));
    constraints.emplace_back(&widget);
  }
}

void CorvaneRaidBounty_RarityPicker::Bind(engine::Binding& bind) {
  bind("infos", infos_, Need::Required, static_cast<int>(std::size(QxCorvaneRaid_BountyQuality_Names)));
}

void CorvaneRaidBounty_RarityPicker::OnCreated() {
  // Covers only labels that have a name. Label i gets the name at position i, so the names must be
  // in the order of the enum values that `Switch` uses.
  for (std::size_t i = 0; i < std::min(infos_.size(), std::size(QxCorvaneRaid_BountyQuality_Names)); ++i)
    NullSafeSetTextFromLoc(infos_[i],
                           "corvane_raid_bountyQuality_" + LowerCase(QxCorvaneRaid_BountyQuality_Names[i].second));
}

void CorvaneRaidBounty_RarityPicker::Switch(QxCorvaneRaid_BountyQuality quality) {
  // The value of the quality is used as an index. A value beyond the last label hides them all.
  for (std::size_t i = 0; i < infos_.size(); ++i) SafeSetActive(infos_[i], i == static_cast<std::size_t>(quality));
}

}  // namespace corvane
