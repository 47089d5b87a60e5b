#pragma once

#include <initializer_list>
#include <vector>

#include "engine/Binding.h"
#include "ui/lists/TabButton.h"

namespace corvane {

/// A row of tabs. One of them is selected.
class TabButtonGroup : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStarted() override;

  /// Called after each tap, even on the selected tab.
  engine::Callbacks<TabButton&> onSelected;
  std::vector<engine::Ref<TabButton>> tabButtonList;
  engine::Ref<TabButton> defaultTab;

  TabButton* CurrentlySelectedTabButton() const;  ///< null if there is none
  /// Tabs of other groups do not change the selection. With `forceSelect`, the selected tab is selected again.
  void OnTabButtonClicked(const TabButton& button, bool forceSelect);
  void setSelectedByData(std::string_view data);
  void SetDefaultTabSelected();
  void RefreshVisualState();
  void ClickDefaultAndMakeAllOthersUninteractable() { ClickDefault(false); }
  void ClickDefaultAndMakeAllOthersInteractable() { ClickDefault(true); }

 private:
  friend void ExpectTabs(const engine::Ref<TabButtonGroup>&, std::initializer_list<struct ExpectedTab>);
  void ClickDefault(bool othersInteractable);

  engine::Prototype<TabButton> tab_;
  std::int32_t curActiveTabIndex_ = 0;
  bool disableDefaultState_ = false;
};

struct ExpectedTab {
  ExpectedTab(const char* data, engine::SceneObject* content = nullptr) : data(data), content(content) {}
  const char* data;
  engine::SceneObject* content;
};
/// For the `Bind` function of a screen: creates these tabs if the template has none. `ExpectTabs(heroTypeTabGroup,
/// {"normalHeroes", "shadowHeroes"})`
void ExpectTabs(const engine::Ref<TabButtonGroup>& group, std::initializer_list<ExpectedTab> tabs);

}  // namespace corvane
