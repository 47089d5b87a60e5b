/*
 * Keeps track of the current tab in a row and moves the selection when a tab is tapped or chosen
 * by code. curActiveTabIndex_ holds the choice as a position in tabButtonList. Taps,
 * setSelectedByData and SetDefaultTabSelected all pass through OnTabButtonClicked, which unselects
 * the old tab, selects the new one and then informs the group's listeners.
 */
#include "ui/lists/TabButtonGroup.h"

#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"

namespace corvane {

void TabButtonGroup::Bind(engine::Binding& bind) {
  bind("tabButtonList", tabButtonList, engine::Need::Optional);
  bind("defaultTab", defaultTab, engine::Need::Optional);
  bind("tab", tab_);
  bind.Value("disableDefaultState", disableDefaultState_);
  bind.Value("curActiveTabIndex", curActiveTabIndex_);
  bind("onSelected", onSelected);
}

void ExpectTabs(const engine::Ref<TabButtonGroup>& group, std::initializer_list<ExpectedTab> tabs) {
  // Tabs that the template already provides are kept. The copies must be in the list before
  // OnCreated runs, since it links the listed tabs to their group.
  if (!group || !group->tabButtonList.empty()) return;
  for (const ExpectedTab& expected : tabs) {
    TabButton& tab = group->tab_.Copy(&group->Object());
    tab.Object().SetName(expected.data);
    tab.Object().SetActive(true);
    tab.tabData = expected.data;
    tab.tabContentObject = expected.content;
    if (tab.tabText) tab.tabText->SetText(engine::Templates::Caption(expected.data));
    group->tabButtonList.emplace_back(&tab);
  }
}

void TabButtonGroup::OnCreated() {
  for (const auto& tab : tabButtonList) tab->parentGroup_ = this;
  const auto count = static_cast<std::int32_t>(tabButtonList.size());
  // Index 0 counts as not set. With 3 tabs, index 2 is kept, while 0 or 3 gives way to defaultTab,
  // or to the first tab if defaultTab is not in the list.
  if ((curActiveTabIndex_ > 0 && curActiveTabIndex_ < count) || !defaultTab) return;
  const auto found = std::find(tabButtonList.begin(), tabButtonList.end(), defaultTab);
  curActiveTabIndex_ = found == tabButtonList.end() ? 0 : static_cast<std::int32_t>(found - tabButtonList.begin());
}

void TabButtonGroup::OnStarted() {
  TabButton* chosen = CurrentlySelectedTabButton();
  if (!chosen)
    return Logger::Warning("Improperly configured tab button group. Check the current screen data to fix this.",
                           Logger::LocalAndRemote);
  if (disableDefaultState_) return;
  // The tabs are called directly, so the group's own onSelected does not run for this initial
  // choice.
  chosen->OnSelected();
  for (const auto& tab : tabButtonList)
    if (tab && tab != chosen) tab->OnUnSelected();
}

TabButton* TabButtonGroup::CurrentlySelectedTabButton() const {
  // A negative index becomes a huge unsigned number, so the one comparison below rejects it as
  // well.
  const auto index = static_cast<std::size_t>(curActiveTabIndex_);
  return index < tabButtonList.size() ? tabButtonList[index].Get() : nullptr;
}

void TabButtonGroup::OnTabButtonClicked(const TabButton& button, bool forceSelect) {
  TabButton* before = CurrentlySelectedTabButton();
  const auto found = std::find(tabButtonList.begin(), tabButtonList.end(), &button);
  if (found != tabButtonList.end()) curActiveTabIndex_ = static_cast<std::int32_t>(found - tabButtonList.begin());
  // Held as a Ref and tested again below, because the callbacks in between may remove the tab.
  const engine::Ref<TabButton> now = CurrentlySelectedTabButton();
  if (before != now.Get() || forceSelect) {
    if (before) before->OnUnSelected();
    if (now) now->OnSelected();
  }
  if (now) onSelected(*now);
}

void TabButtonGroup::setSelectedByData(std::string_view data) {
  for (const auto& tab : tabButtonList)
    if (tab && EqualsIgnoringCase(tab->tabData, data)) return OnTabButtonClicked(*tab, true);
}

void TabButtonGroup::SetDefaultTabSelected() {
  if (defaultTab) OnTabButtonClicked(*defaultTab, true);
}

void TabButtonGroup::RefreshVisualState() {
  for (const auto& tab : tabButtonList)
    if (tab) tab->ConfigureVisibleButtonImage(tab == CurrentlySelectedTabButton());
}

void TabButtonGroup::ClickDefault(bool othersInteractable) {
  for (const auto& tab : tabButtonList)
    if (tab) tab->SetInteractable(othersInteractable || tab == defaultTab);
  // SetInteractable has drawn the tabs as not selected. The forced selection redraws the default
  // tab even if it was already the current one.
  SetDefaultTabSelected();
}

}  // namespace corvane
