/*
 * Turns the rise in a hero's upgrade counts into a queue of messages and shows them one by one in
 * a dialog. ShowUpgradeMessages builds the queue and opens the dialog, and init stores it and
 * shows the first entry. ShowNextUpgrade, also bound as an action, takes one entry per call and
 * confirms the dialog once the queue is empty.
 */
#include "features/fusion/SkillUpDialogController.h"

#include "assets/SpriteLoaderManager.h"
#include "battle/abilities/Ability.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void SkillUpDialogController::Bind(engine::Binding& bind) {
  using engine::Need;
  ScreenDialogController::Bind(bind);
  bind("_skillImage", skillImage_);
  bind("_skillName", skillName_);
  bind("_skillDescription", skillDescription_);
  bind("_skillLevel", skillLevel_);
  bind("_skillMaxed", skillMaxed_, Need::Optional);
  bind("_skillMaxedFrame", skillMaxedFrame_, Need::Optional);
  bind.Action("ShowNextUpgrade", [this] { ShowNextUpgrade(); });
}

void SkillUpDialogController::init(std::deque<UpgradeInfo> upgrades) {
  upgrades_ = std::move(upgrades);
  ShowNextUpgrade();
}

void SkillUpDialogController::ShowNextUpgrade() {
  if (upgrades_.empty()) return DialogDidConfirm();
  // Moved out first, because pop_front destroys the entry.
  const UpgradeInfo shown = std::move(upgrades_.front());
  upgrades_.pop_front();
  SafeSetSpriteAsync(skillImage_, "atlas-skills", shown.imageName);
  skillName_->SetText(shown.skillName);
  skillDescription_->SetText(shown.skillDescription);
  skillLevel_->SetText(std::to_string(shown.skillLevel));
  SafeSetActive(skillMaxed_, shown.isMaxed);
  SafeSetActive(skillMaxedFrame_, shown.isMaxed);
}

void ShowUpgradeMessages(const Character& hero, std::span<const std::int32_t> oldUpgradeCounts) {
  std::deque<SkillUpDialogController::UpgradeInfo> told;
  // The two lists may differ in length, so only indexes that both have are read.
  const std::size_t count = std::min(hero.AbilityUpgradeCount.size(), hero.Abilities.size());
  for (std::size_t i = 0; i < count; ++i) {
    const PreparedAbility& rules = hero.Abilities[i]->rules();
    const std::size_t steps = rules.Upgrades ? rules.Upgrades->size() : 0;
    const std::int32_t now = hero.AbilityUpgradeCount[i];
    // An ability without an old count starts from 0. With an old count of 1 and a new one of 3,
    // steps 1 and 2 are told.
    for (std::int32_t step = i < oldUpgradeCounts.size() ? oldUpgradeCounts[i] : 0; step < now; ++step) {
      const auto position = static_cast<std::size_t>(step);
      // Steps count from 0, and step 0 leads to level 2. With 3 upgrades, step 2 is shown as level
      // 4 and marked as maxed.
      if (position < steps)
        told.push_back({rules.Icon, hero.Abilities[i]->name(), (*rules.Upgrades)[position]->getName(), step + 2,
                        position + 1 == steps});
      else
        Logger::Error(
            "Bad upgrade message received", Logger::LocalAndRemote,
            {{"hero", hero.XmlName()}, {"abilityIndex", std::to_string(i)}, {"upgradeCount", std::to_string(now)}});
    }
  }
  if (told.empty()) return;
  ScreenDirector::Director().PushDialogWithKey(
      "SkillUpDialog", [told = std::move(told)](SkillUpDialogController& dialog) { dialog.init(told); });
}

}  // namespace corvane
