/*
 * Shows on the launch screen what a team would achieve for a bounty. `Init` builds the constraint
 * widgets and the filter chips, and then calls `Refresh` for an empty team. `Refresh` checks the
 * constraints again and passes their count on to the bonus bar and the reward bars, which
 * `ExpectedRewardsInfo` animates. `MetConstraints` and `OpenConstraints` report the state that the
 * last `Refresh` left in the widgets. A click on a chip takes a separate path, through the
 * callback to the list of heroes.
 */
#include "features/corvaneraids/BountyLaunchPanel.h"

#include <algorithm>

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/RaidRules.h"
#include "foundation/Numbers.h"
#include "foundation/Utils.h"
#include "gamedata/GameData.h"
#include "ui/controls/CustomSlider.h"
#include "ui/controls/Gradient.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/ToolTipXController.h"

namespace corvane {

using engine::Need;

// --- rewards ---

void ExpectedRewardsInfo::Bind(engine::Binding& bind) {
  bind("slider", slider_);
  bind("fill", fill_, Need::Optional);
  bind("text", text_);
  bind("tooltip", tooltip_, Need::Optional);
  bind.Value("prefix", prefix_);
  bind.Value("precision", precision_);
}

void ExpectedRewardsInfo::Show(const BountyReward& reward, engine::Color color) {
  // Must come first, even if the reward is then hidden; otherwise an older animation could go on
  // moving the same slider.
  moving_.Stop();
  Object().SetActive(reward.max > 0);
  if (reward.max <= 0) return;
  SafeRequest(tooltip_, "corvane_raid_missionlaunch_reward_tooltip_" + prefix_, {}, true);
  // Rounds after the VIP change. Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
  const auto whole = [this](float value) { return static_cast<float>(RoundHalfEven(VIPModifyReward(value, prefix_))); };
  moving_ = Run(Move(whole(reward.val), whole(reward.max), color));
}

// Takes its arguments by value, since it goes on running after `Show` has returned.
engine::Routine ExpectedRewardsInfo::Move(float value, float maximum, engine::Color color) {
  constexpr int frames = 30;
  slider_->SetRange(0, maximum);
  // Starts from where the bar stands now, so a new amount during an animation continues from
  // there. From 10 to 40, frame 15 of 30 shows 25.
  const float start = slider_->Value();
  const engine::Color startColor = fill_ ? fill_->GetStartColor() : color;
  // Includes frame 30, where `t` is 1, so the bar arrives at the target value and colour.
  for (int i = 0; i <= frames; ++i) {
    const float t = static_cast<float>(i) / frames, now = start + (value - start) * t;
    slider_->SetValue(now);
    NullSafeSetTextFromLoc(text_, "corvane_raid_reward_locKey_" + prefix_, {SetPrecision(now, precision_), maximum});
    const engine::Color top = Lerp(startColor, color, t);
    if (fill_) fill_->setColors(top, Lerp(top, engine::Color{0, 0, 0}, 0.2f));
    co_await engine::NextFrame();
  }
}

// --- the panel ---

void CorvaneRaidBounty_UI_MissionLaunch::Bind(engine::Binding& bind) {
  CorvaneRaidBounty_UI::Bind(bind);
  bind("damageBonus", damageBonus_);
  bind("expectedRewardInfos", expectedRewardInfos_);
  bind("alternativeConstraintTemplate", chip_);
  bind("alternativeConstraintParent", alternativeConstraintParent_);
  bind("alternativeConstraintText", alternativeConstraintText_, Need::Optional);
}

void CorvaneRaidBounty_UI_MissionLaunch::Init(const QxItem_RaidBountyItem& bounty,
                                              ConstraintFilterDelegate addFilterToCharacterChooser) {
  // The quality and the callback must be stored first: `AddChips` ends with a call of the
  // callback, and `Refresh` looks up the rewards by quality. The callback must not be empty. The
  // base class comes before `AddChips`, which reads the widgets it creates.
  quality_ = bounty.quality;
  addFilterToCharacterChooser_ = std::move(addFilterToCharacterChooser);
  CorvaneRaidBounty_UI::Init(bounty.constraints);
  AddChips();
  Refresh({});
}

void CorvaneRaidBounty_UI_MissionLaunch::AddChips() {
  alternativeConstraintParent_->DestroyChildren();
  chips_.clear();
  std::vector<std::string> texts;  // constraints with the same text share a chip
  for (const Widget& widget : constraints) {
    std::string text = widget->Constraint().Text();
    // Constraints for fire, fire and rank 5 give two chips, while the panel still has three
    // widgets.
    if (std::ranges::count(texts, text) > 0) continue;
    texts.push_back(std::move(text));
    CorvaneRaidBountyConstraint_UI& chip = chip_.Copy(alternativeConstraintParent_.Get());
    chip.Object().SetActive(true);
    chip.Init(widget->Constraint());
    chip.onClick.Add([this, &chip] { OnChipClick(&chip); });
    chips_.emplace_back(&chip);
  }
  // Clears the selection, which may still point to a chip destroyed above, and removes the filter
  // from the list of heroes.
  OnChipClick(nullptr);
}

void CorvaneRaidBounty_UI_MissionLaunch::OnChipClick(const CorvaneRaidBountyConstraint_UI* chip) {
  // A second click on the selected chip deselects it, which leaves the filter list and the text
  // empty.
  selectedChip_ = chip == selectedChip_ ? nullptr : chip;
  for (const Widget& its : chips_) its->SetSelected(its.Get() == selectedChip_);
  Rules<CharacterFilter> filters;
  std::string text;
  if (selectedChip_) {
    const BountyConstraint& constraint = selectedChip_->Constraint();
    // The filter holds its own copy of the constraint, so it does not depend on the chip still
    // existing. `IsMetBy` tests each hero alone, so heroes whom the team already uses for other
    // constraints are not filtered out.
    filters.push_back(std::make_shared<CharacterFilter_Delegate>(std::vector<CharacterFilter_Delegate::Condition>{
        [constraint](const Character& hero) { return constraint.IsMetBy(hero); }}));
    text = constraint.Text();
  }
  NullSafeSetText(alternativeConstraintText_, text);
  addFilterToCharacterChooser_(std::move(filters));
}

void CorvaneRaidBounty_UI_MissionLaunch::Refresh(const BountyCheck::Heroes& team) {
  constexpr int segments = 20;
  // One check serves all widgets, so a hero who counted for one constraint may no longer count for
  // a later one. It is new on each call, because the team may have changed completely.
  BountyCheck check;
  int met = 0;
  for (const Widget& widget : constraints) met += widget->Check(team, check);
  const int all = static_cast<int>(constraints.size());
  damageBonus_->Init(segments);
  // Rounds up to whole segments: with three constraints, 1, 2 and 3 met fill 7, 14 and 20 of the
  // 20 segments. Without constraints the bar is empty, which also avoids a division by zero.
  damageBonus_->Set(all == 0 ? 0 : (segments * met + all - 1) / all, 25);

  const GameData& data = GameData::Current();
  // For a quality without a row in the table, the reward bars stay as they were; the constraints
  // and the bonus bar are already up to date.
  if (!data.corvaneRaidBountyData.Has(convertToString(quality_))) return;
  // The rewards take their colour from the bonus bar, so this has to follow its `Set`.
  for (const auto& info : expectedRewardInfos_)
    info->Show(GetRewardsForBounty(data, info->Prefix(), quality_, static_cast<std::size_t>(met), constraints.size()),
               damageBonus_->GetLastColor());
}

// Returns copies of the records, in the order of the widgets.
std::vector<QxCorvaneRaid_Constraint> CorvaneRaidBounty_UI_MissionLaunch::MetConstraints() const {
  std::vector<QxCorvaneRaid_Constraint> met;
  for (const Widget& widget : constraints)
    if (widget->IsChecked()) met.push_back(widget->Constraint().record);
  return met;
}

// The pointers lead to the constraints of the current widgets, so do not keep them beyond the next
// `Init`.
std::vector<const BountyConstraint*> CorvaneRaidBounty_UI_MissionLaunch::OpenConstraints() const {
  std::vector<const BountyConstraint*> open;
  for (const Widget& widget : constraints)
    if (!widget->IsChecked()) open.push_back(&widget->Constraint());
  return open;
}

}  // namespace corvane
