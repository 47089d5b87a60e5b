#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// Lets the player choose and start a level of a dungeon.
class TempleDifficultySelector : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  struct Setup {
    std::int32_t levelsUnlocked = 0;
    std::int32_t levelsAttempted = 0;
    std::int32_t maxLevels = 0;
    std::int32_t currentDifficulty = 1;
    std::function<void()> OnClick = {};
    std::function<void(bool isValid)> OnDifficultyChange = {};
  };
  void Init(Setup setup);
  std::int32_t currentDifficulty() const { return setup_.currentDifficulty; }
  /// True if the selected level is unlocked.
  bool validDifficultySelected() const { return setup_.levelsUnlocked >= setup_.currentDifficulty; }
  void DisableEntirely();

 private:
  void DeltaDifficulty(std::int32_t delta);
  void ShowPicture(const std::vector<std::string>& pictures, std::int32_t level) const;

  engine::Ref<engine::Button> lessDifficultButton, moreDifficultButton, enterButton;
  engine::Ref<engine::Image> mainImg, lockImg, newLevelIconBadge;
  engine::Ref<engine::Text> levelNumber;
  std::vector<std::string> difficultyImagesOn, difficultyImagesOff;  // the first one is for level 1
  Setup setup_;
  bool alreadySeenBadge_ = false;
};

}  // namespace corvane
