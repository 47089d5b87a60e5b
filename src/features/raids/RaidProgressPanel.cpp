/*
 * Shows the avatars of a raid's heroes and texts that tell whether the raid is under way or
 * complete. SetRaidTask fills the avatars when it is called, while the loop started by OnEnabled
 * renews just the texts each half second, so the end of the raid appears by itself.
 */
#include "features/raids/RaidProgressPanel.h"

#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/raids/QxTask.h"
#include "foundation/TextTools.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RaidProgressPanel::Bind(engine::Binding& bind) {
  bind("raidHeader", raidHeader_);
  bind("raidHeroImages", raidHeroImages_);
  bind("raidBtnText", raidBtnText_, engine::Need::Optional);
}

void RaidProgressPanel::OnEnabled() { Run(Follow()); }

void RaidProgressPanel::SetRaidTask(std::shared_ptr<QxRaidTask> raidTask) {
  if (!raidTask) return;
  raidTask_ = std::move(raidTask);
  std::vector<std::shared_ptr<Character>> heroes;
  raidTask_->GetParticipantHeroes(heroes);
  for (std::size_t i = 0; i < raidHeroImages_.size(); ++i) {
    // With 3 heroes and 5 images, the last 2 images are hidden.
    SafeSetActive(raidHeroImages_[i], i < heroes.size());
    if (i < heroes.size()) SafeSetSpriteAsync(raidHeroImages_[i], "atlas-avatars", LowerCase(heroes[i]->Bundle()));
  }
  ShowTexts();
}

engine::Routine RaidProgressPanel::Follow() {
  for (;;) {
    // The panel can be enabled before it gets a raid, and ShowTexts needs one.
    if (raidTask_) ShowTexts();
    co_await engine::RealSeconds(0.5);
  }
}

void RaidProgressPanel::ShowTexts() const {
  const bool isComplete = raidTask_->IsComplete();
  NullSafeSetTextFromLoc(raidHeader_, isComplete ? "worldmap_raid_complete" : "worldmap_raid_raiding");
  NullSafeSetTextFromLoc(raidBtnText_, isComplete ? "worldmap_raid_view_results" : "worldmap_raid_view_progress");
}

}  // namespace corvane
