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

/// How much the player has of a festival's currency, with a hint where to find more.
class FestivalHookups final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const std::string& currencyKey);

 private:
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Text> statusText_, hintText_;
};

/// "Quests": the log of all quests except story quests. The data of each tab is a type of quests.
class QuestDialogController final : public ScreenDialogController, public CellsOf<ScrollViewCellQuest> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// Takes a tab such as "achievement", or "achievement:heroes" for a tab inside it.
  void SetInitialTab(const std::string& tabData);

  int NumberOfCellsInTable() override { return static_cast<int>(questInstances_.size()); }
  using CellsOf::ConfigureCellForIndex;
  void ConfigureCellForIndex(ScrollViewCellQuest& cell, int index) override {
    cell.Show(questInstances_.at(static_cast<std::size_t>(index)));
  }

 private:
  void ShowTabs();
  /// Returns the tabs inside the selected tab, or null.
  TabButtonGroup* SubTabs() const;
  void OnTabSelected();
  void SortQuestData();
  void Refresh();
  void ShowFestivalCurrencies();

  engine::Ref<ScrollViewContentController> questsScrollView_;
  engine::Ref<TabButtonGroup> tabButtonGroup_, achievementsTabSubButtonGroup_, limitedTabSubButtonGroup_;
  std::vector<engine::Ref<FestivalHookups>> festivalHookups_;
  engine::Ref<QuestsEmptyDisplay> allDailiesDone_;
  engine::Ref<engine::SceneObject> nothingHere_;

  QuestManager::Quests questInstances_;
  std::string questTypeNameFilter_, questSubtypeNameFilter_;  // filters of the list
};

}  // namespace corvane
