#pragma once

#include <string>
#include <vector>

#include "features/quests/QuestManager.h"
#include "features/quests/ScrollViewCellQuest.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
}

namespace corvane {

class QuestsEmptyDisplay;
class TabButton;
class TabButtonGroup;

/// How much the player has of a currency that a festival brings, and where to find more.
class FestivalHookups final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const std::string& currencyKey);

 private:
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> statusText_, hintText_;
};

/// "Quests": the log of all quests but those of the story. Each tab's data names the type of those that it lists.
class QuestDialogController final : public ScreenDialogController, public CellsOf<ScrollViewCellQuest> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// "achievement", or "achievement:heroes" with one of its own tabs.
  void SetInitialTab(const std::string& tabData);

  int NumberOfCellsInTable() override { return static_cast<int>(questInstances_.size()); }
  using CellsOf::ConfigureCellForIndex;
  void ConfigureCellForIndex(ScrollViewCellQuest& cell, int index) override {
    cell.Show(questInstances_.at(static_cast<std::size_t>(index)));
  }

 private:
  void ShowTabs();
  /// Those of a tab within a tab; null for most.
  TabButtonGroup* SubTabs() const;
  void OnTabSelected();
  void SortQuestData();
  void OnQuestRewardsClaimed();
  void ShowFestivalCurrencies();

  engine::Ref<ScrollViewContentController> questsScrollView_;
  engine::Ref<TabButtonGroup> tabButtonGroup_, achievementsTabSubButtonGroup_, limitedTabSubButtonGroup_;
  std::vector<engine::Ref<FestivalHookups>> festivalHookups_;
  engine::Ref<QuestsEmptyDisplay> allDailiesDone_;
  engine::Ref<engine::SceneObject> nothingHere_;

  QuestManager::Quests questInstances_;
  std::string questTypeNameFilter_, questSubtypeNameFilter_;  // of the quests that are listed
};

}  // namespace corvane
