/*
 * Shows the quests of the selected tab. The tab and the tab inside it give a type and a subtype,
 * SortQuestData collects the matching quests into questInstances_, and the scroll view gets its
 * number of cells and their content from there. ShowTabs has to run before a tab is judged,
 * because SetInitialTab and Refresh test whether its object is active. Quest updates renew tabs
 * and list through Refresh, while currency updates renew only the festival currencies.
 */
#include "features/quests/QuestDialogController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/festivals/FestivalManager.h"
#include "features/quests/QuestBadges.h"
#include "features/quests/events.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

bool IsOpenNow(std::string timespans) {
  std::erase(timespans, ' ');
  return AreAnyTimesWithinTimespan(timespans, false);
}

/// The names of festivals contain their kind.
bool IsFestivalOpen(std::string_view kind) {
  // Either of the two timespans is enough, and one open festival of this kind decides the result.
  for (const Row festival : GameData::Current().festivalsData)
    if (festival.GetOr("festivalName", "").find(kind) != std::string::npos &&
        (IsOpenNow(festival.GetOr("timespan", "")) || IsOpenNow(festival.GetOr("extraTimespan", ""))))
      return true;
  return false;
}

bool IsHeroEventOpen() {
  for (const Row event : GameData::Current().heroEventsData)
    if (IsOpenNow(event.GetOr("activeTimespan", ""))) return true;
  return false;
}

bool IsOfType(const QuestInstance& quest, std::string_view type, std::string_view subType) {
  const QuestInfo& info = quest.questInfo;
  // A quest without a subtype appears in every tab inside its type. An achievement with an empty
  // subtype is listed under "account" as well as "heroes", one with "heroes" only there.
  return info.questType == type && (info.questSubType.empty() || info.questSubType == subType);
}

/// Tabs of temporary events are hidden at other times, unless rewards can still be claimed.
bool IsTabOpen(std::string_view type, const QuestManager::Quests& done) {
  // This runs only if the event itself is closed. It compares the type but not the subtype, so one
  // claimable quest keeps the whole tab visible.
  const auto canBeClaimed = [&] {
    return std::ranges::any_of(done, [&](const auto& quest) {
      return quest->questInfo.questType == type && IsOpenNow(quest->questInfo.claimableTimespan);
    });
  };
  if (type == "festival") return IsFestivalOpen("festival") || canBeClaimed();
  if (type == "dungeon") return IsFestivalOpen("dungeon_event") || canBeClaimed();
  if (type == "heroevent") return IsHeroEventOpen() || canBeClaimed();
  if (type == "limited") return IsFestivalOpen("limited_event") || canBeClaimed();
  if (type == "pemq") return IsFestivalOpen("pemq") || canBeClaimed();
  // Tabs of other types, such as "daily" and "achievement", stay open at all times. Refresh relies
  // on this when it falls back to "daily".
  return true;
}

}  // namespace

void FestivalHookups::Bind(engine::Binding& bind) {
  bind("image", image_);
  bind("statusText", statusText_);
  bind("hintText", hintText_, Need::Optional);
}

void FestivalHookups::Show(const std::string& currencyKey) {
  const std::int64_t amount = LocalPlayer().currency.getCurrency(currencyKey);
  const std::string icon = AccountCurrencyData::GetIconSpritePathForCurrencyKey(currencyKey);
  const CurrencyData& currency = GameData::Current().currencyData[currencyKey];
  SafeSetSpriteAsync(image_, "atlas-items", icon);
  // Only an amount of exactly 1 takes the singular title; 0 takes the plural.
  NullSafeSetText(statusText_, Culture::Current().Format("{0:N0} ", {amount}) +
                                   Localized(amount == 1 ? currency.TitleSingularKey : currency.TitlePluralKey));
  // The text key of the hint is built from the icon's name, so without an icon there is no hint to
  // look up.
  SafeSetActive(hintText_, !icon.empty());
  if (!icon.empty()) NullSafeSetTextFromLoc(hintText_, icon + "_find_hint");
}

void QuestDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("tabButtonGroup", tabButtonGroup_);
  ExpectTabs(tabButtonGroup_, {"daily", "achievement", "festival", "dungeon", "heroevent", "limited", "pemq"});
  bind("achievementsTabSubButtonGroup", achievementsTabSubButtonGroup_, Need::Optional);
  bind("limitedTabSubButtonGroup", limitedTabSubButtonGroup_, Need::Optional);
  bind.List("questsScrollView", questsScrollView_).Cells<ScrollViewCellQuest>(this);
  bind("festivalHookups", festivalHookups_, Need::Optional);
  bind("allDailiesDone", allDailiesDone_, Need::Optional);
  bind("nothingHere", nothingHere_, Need::Optional);
}

void QuestDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  for (const auto& group : {tabButtonGroup_, achievementsTabSubButtonGroup_, limitedTabSubButtonGroup_})
    if (group) group->onSelected.Add([this](const TabButton&) { OnTabSelected(); });
  Listen<QuestsUpdatedEvent>([this](const auto&) { Refresh(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowFestivalCurrencies(); });
}

void QuestDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ShowTabs();
  OnTabSelected();
  ShowFestivalCurrencies();
}

void QuestDialogController::ShowTabs() {
  const auto done = LocalPlayer().Get<QuestManager>().GetQuestsWithState(QuestInstanceState::Completed, false);
  for (const auto& tab : tabButtonGroup_->tabButtonList) SafeSetActive(tab, IsTabOpen(tab->tabData, done));
}

void QuestDialogController::SetInitialTab(const std::string& tabData) {
  const auto keys = Split(tabData, ':');
  // Ignore links to tabs that are missing or hidden.
  if (keys.empty() || std::ranges::none_of(tabButtonGroup_->tabButtonList, [&](const auto& tab) {
        return EqualsIgnoringCase(tab->tabData, keys[0]) && tab->Object().ActiveSelf();
      }))
    return;
  tabButtonGroup_->setSelectedByData(keys[0]);
  // SubTabs depends on the selected tab, so it is asked only after the outer selection. For
  // "achievement:heroes" it gives the group inside the achievements, where "heroes" is then
  // selected. For "daily:heroes" it gives null and the second key is ignored.
  if (TabButtonGroup* subTabs = SubTabs(); subTabs && keys.size() > 1) subTabs->setSelectedByData(keys[1]);
}

TabButtonGroup* QuestDialogController::SubTabs() const {
  const TabButton* tab = tabButtonGroup_->CurrentlySelectedTabButton();
  if (tab && tab->tabData == "achievement") return achievementsTabSubButtonGroup_.Get();
  return tab && tab->tabData == "limited" ? limitedTabSubButtonGroup_.Get() : nullptr;
}

void QuestDialogController::OnTabSelected() {
  const auto dataOf = [](const TabButton* tab, const char* otherwise) {
    return tab && !tab->tabData.empty() ? tab->tabData : otherwise;
  };
  const TabButtonGroup* subTabs = SubTabs();
  std::string type = dataOf(tabButtonGroup_->CurrentlySelectedTabButton(), "daily");
  std::string subType = dataOf(subTabs ? subTabs->CurrentlySelectedTabButton() : nullptr, "account");
  // Selecting the same tab again keeps the cells and the scroll position. On the first call both
  // filters are still empty, while the new values are at least "daily" and "account", so the list
  // is filled.
  if (type == questTypeNameFilter_ && subType == questSubtypeNameFilter_) return;
  questTypeNameFilter_ = std::move(type);
  questSubtypeNameFilter_ = std::move(subType);
  // Which of the two is active depends on the tab alone, not on the number of quests.
  SafeSetActive(allDailiesDone_, questTypeNameFilter_ == "daily");
  SafeSetActive(nothingHere_, questTypeNameFilter_ != "daily");
  // The quests must be collected before the cells are recreated, since the cells are configured
  // from questInstances_.
  SortQuestData();
  questsScrollView_->RecreateAllCells();
  questsScrollView_->ScrollToIndex(0);
}

/// Quests with rewards to claim come first.
void QuestDialogController::SortQuestData() {
  auto& quests = LocalPlayer().Get<QuestManager>();
  questInstances_.clear();
  const auto add = [&](const QuestManager::Quests& some, bool canBeClaimed) {
    // Remembers where this batch begins, so that only the new quests are sorted and the earlier
    // batch stays in front. Completed quests of rows 7 and 3, followed by active ones of rows 5
    // and 1, end up as 3, 7, 1, 5.
    const auto first = std::ssize(questInstances_);
    std::ranges::copy_if(some, std::back_inserter(questInstances_), [&](const auto& quest) {
      return IsOfType(*quest, questTypeNameFilter_, questSubtypeNameFilter_) &&
             (quest->questInfo.IsActiveForTimespan() ||
              (canBeClaimed && IsOpenNow(quest->questInfo.claimableTimespan)));
    });
    std::ranges::stable_sort(questInstances_.begin() + first, questInstances_.end(), {},
                             [](const auto& quest) { return quest->questInfo.rowNumber; });
  };
  // Only completed quests may stay in the list after their active time, as long as their
  // claimableTimespan is open.
  add(quests.GetQuestsWithState(QuestInstanceState::Completed, false), true);
  add(quests.GetQuestsWithState(QuestInstanceState::Active, true), false);
}

void QuestDialogController::Refresh() {
  ShowTabs();
  // An event may have ended.
  const TabButton* tab = tabButtonGroup_->CurrentlySelectedTabButton();
  // The list is not renewed here, because OnTabSelected listens to this group and fills it for the
  // new type.
  if (tab && !tab->Object().ActiveSelf()) return tabButtonGroup_->setSelectedByData("daily");
  SortQuestData();
  // After a claim, the cells of the other quests only move up.
  const int cells = static_cast<int>(questsScrollView_->GetCells().size());
  // With 8 cells and 7 quests left, gone is 1 and one cell is removed. If the number is unchanged
  // or has grown, or if no quest is left, gone is 0, negative or equal to cells, and all cells are
  // made anew.
  const int gone = cells - NumberOfCellsInTable();
  if (gone > 0 && gone < cells)
    questsScrollView_->RemoveCells(gone);
  else
    questsScrollView_->RecreateAllCells();
}

// Fills the places from the front. Keys without currency data take up no place, and keys beyond
// the last place are dropped.
void QuestDialogController::ShowFestivalCurrencies() {
  auto place = festivalHookups_.begin();
  for (const std::string& key : LocalPlayer().Get<FestivalManager>().currentPersistentCurrency()) {
    if (place == festivalHookups_.end()) return;
    if (!GameData::Current().currencyData.Has(key)) continue;
    SafeSetActive(*place, true);
    (*place++)->Show(key);
  }
  // Places left over from an earlier call with more currencies are hidden.
  for (; place != festivalHookups_.end(); ++place) SafeSetActive(*place, false);
}

}  // namespace corvane
