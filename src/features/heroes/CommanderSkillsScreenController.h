#pragma once

#include <string>
#include <vector>

#include "features/ascension/AscensionMaterialControl.h"
#include "features/heroes/CommanderSkillsManager.h"
#include "ui/controls/CountControl.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Image;
}  // namespace engine

namespace corvane {

class TabButtonGroup;

/// The tile of a skill.
class CommanderSkills_UI_StatType final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  std::string StatType;
  std::function<void()> onClick;

  void Init(std::string stat);
  void SetLevel(std::int32_t level);
  void SetValue(float bonus);
  void SetState(bool isSelected, bool isMaxLevel, bool isLocked, bool isUpgradable);

 private:
  engine::Ref<engine::Text> statValueText_, levelText_;
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::SceneObject> lockIcon_, lockOverlay_, frame_, selectedImg_, maxFrame_, maxSelectedImg_, badgeImg_;
};

/// "CommanderSkills": shows the skills for an element or a faction, and sells their next levels.
class CommanderSkillsScreenController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Refresh();
  void SelectStat(const std::string& stat);
  void ShowSelected();
  void ShowTiles();
  void OnUpgradeClick();
  std::string TabName() const;

  std::vector<engine::Ref<CommanderSkills_UI_StatType>> statTypesElementUI_;
  engine::Ref<TabButtonGroup> filterOptions_;
  engine::Ref<engine::Image> levelBadgeIcon_;
  engine::Ref<engine::Text> skillTitleLabel_, skillDescriptionLabel_, upgradeBtnText_;
  engine::Ref<engine::Button> upgradeBtn_;
  AscensionMaterialSlots upgradeCurrencyDisplays_;

  std::string element_ = "fire", faction_;  // one of them is always empty
  std::string selectedStat_;
};

/// Counts the tabs with a skill that the player can afford to raise.
class CommanderSkillsCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::vector<std::string> elements_, factions_;
};

}  // namespace corvane
