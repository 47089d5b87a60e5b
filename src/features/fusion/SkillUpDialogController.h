#pragma once

#include <deque>
#include <span>
#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Character;

/// "SkillUpDialog": shows improved abilities, one step at a time.
class SkillUpDialogController : public ScreenDialogController {
 public:
  struct UpgradeInfo {
    std::string imageName, skillName, skillDescription;
    std::int32_t skillLevel = 0;
    bool isMaxed = false;
  };

  void Bind(engine::Binding& bind) override;
  void init(std::deque<UpgradeInfo> upgrades);
  /// Closes the dialog after the last one.
  void ShowNextUpgrade();

 private:
  engine::Ref<engine::Image> skillImage_;
  engine::Ref<engine::Text> skillName_, skillDescription_, skillLevel_;
  engine::Ref<engine::SceneObject> skillMaxed_, skillMaxedFrame_;
  std::deque<UpgradeInfo> upgrades_;
};

/// Shows the improvements of a hero's abilities since `oldUpgradeCounts`. Does nothing if there are none.
void ShowUpgradeMessages(const Character& hero, std::span<const std::int32_t> oldUpgradeCounts);

}  // namespace corvane
