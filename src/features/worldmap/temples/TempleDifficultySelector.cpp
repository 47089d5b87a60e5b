#include "features/worldmap/temples/TempleDifficultySelector.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TempleDifficultySelector::Bind(engine::Binding& bind) {
  bind("lessDifficultButton", lessDifficultButton);
  bind("moreDifficultButton", moreDifficultButton);
  bind("enterButton", enterButton);
  bind("mainImg", mainImg, engine::Need::Optional);
  bind("lockImg", lockImg, engine::Need::Optional);
  bind("levelNumber", levelNumber);
  bind("newLevelIconBadge", newLevelIconBadge, engine::Need::Optional);
  bind.Value("difficultyImagesOn", difficultyImagesOn);
  bind.Value("difficultyImagesOff", difficultyImagesOff);
}

void TempleDifficultySelector::OnCreated() {
  lessDifficultButton->onClick.Add([this] { DeltaDifficulty(-1); });
  moreDifficultButton->onClick.Add([this] { DeltaDifficulty(1); });
  enterButton->onClick.Add([this] {
    if (const auto enter = setup_.OnClick) enter();
  });
}

void TempleDifficultySelector::Init(Setup setup) {
  setup_ = std::move(setup);
  alreadySeenBadge_ = false;
  DeltaDifficulty(0);
}

void TempleDifficultySelector::ShowPicture(const std::vector<std::string>& pictures, std::int32_t level) const {
  if (level >= 1 && static_cast<std::size_t>(level) <= pictures.size())
    SafeSetSpriteAsync(mainImg, "atlas-temple-icons", pictures[static_cast<std::size_t>(level - 1)]);
}

void TempleDifficultySelector::DeltaDifficulty(std::int32_t delta) {
  auto& [unlocked, attempted, most, current, click, changed] = setup_;
  current = std::max(1, std::min(current + delta, most));
  const bool isOpen = validDifficultySelected();
  alreadySeenBadge_ |= current == unlocked;
  ShowPicture(isOpen ? difficultyImagesOn : difficultyImagesOff, current);
  SafeSetActive(lockImg, !isOpen);
  NullSafeSetText(levelNumber, std::to_string(current));
  lessDifficultButton->SetInteractable(current > 1);
  moreDifficultButton->SetInteractable(current < most);
  enterButton->SetInteractable(isOpen);
  SafeSetActive(newLevelIconBadge, !alreadySeenBadge_ && attempted < unlocked && current < unlocked && current < most);
  if (const auto tell = changed) tell(isOpen);
}

void TempleDifficultySelector::DisableEntirely() {
  alreadySeenBadge_ = false;
  ShowPicture(difficultyImagesOff, 1);
  SafeSetActive(lockImg, true);
  NullSafeSetText(levelNumber, "");
  for (const auto& button : {lessDifficultButton, moreDifficultButton, enterButton}) button->SetInteractable(false);
  SafeSetActive(newLevelIconBadge, false);
}

}  // namespace corvane
