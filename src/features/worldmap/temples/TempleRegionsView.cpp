/*
 * Runs the screens that list a group of regions or show a single one, and the functions that open
 * them. SetType turns the group type into regionKeys_, on which refreshing, raids and requests to
 * play a node depend. Messages about changes just set a flag, and OnStep does the refresh. A
 * request to play a node waits in pendingPlayMissionRequest_ until OnStep finds the cells ready,
 * then goes to the cell of its region.
 */
#include "features/worldmap/temples/TempleRegionsView.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/Templates.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventDialog.h"
#include "features/guilds/GuildConquestViews.h"
#include "features/launch/MissionHelpDialogController.h"
#include "features/notifications/NotificationsManager.h"
#include "features/raids/RaidScreenController.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/temples/TempleRegionDifficultySelectorCell.h"
#include "features/worldmap/temples/TempleRegionsController.h"
#include "features/worldmap/temples/TempleUnlock.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

std::string GetTitle(TempleType type) {
  if (type == TempleType::None) return {};
  // Equipment dungeons and lost dungeons share the second title.
  return Localized(type == TempleType::ElementalTemple ? "worldmap_temples_title" : "worldmap_guild_temples_title");
}

std::vector<std::string> GetRegionKeys(TempleType type) {
  // Indexed by the numeric value of TempleType, so the order must match the enum and a new type
  // needs an entry here. The keys keep the order of the schedule table, which matters where the
  // first key stands for the group.
  constexpr std::string_view kinds[] = {"temple", "equipmentDungeon", "lostDungeon", "none"};
  std::vector<std::string> keys;
  for (const Row row : GameData::Current().regionSchedulesData)
    if (row.GetOr("regionType", "") == kinds[static_cast<std::size_t>(type)]) keys.emplace_back(row.Key());
  return keys;
}

static void Open(TempleType type, std::function<void(BaseTempleRegionsView& view)> then) {
  ScreenDirector::Director().PushScreenWithKey(type == TempleType::LostDungeon ? "TempleLostDungeon" : "Temples",
                                               [=](BaseTempleRegionsView& view) {
                                                 // The type is set before the callback runs, because
                                                 // OnViewRaids goes through regionKeys_ and would
                                                 // find no raids in an empty list.
                                                 view.SetType(type);
                                                 then(view);
                                               });
}

void OpenTemples(TempleType type, const std::string& regionKey, const std::string& nodeKey) {
  Open(type, [=](BaseTempleRegionsView& view) {
    if (!nodeKey.empty()) view.Play({regionKey, nodeKey});
  });
}

void OpenTempleRaids(TempleType type, ViewRaidsEvent::StartAction startAction) {
  Open(type, [=](BaseTempleRegionsView& view) { view.OnViewRaids(ViewRaidsEvent({}, startAction)); });
}

// --- base class ---

void BaseTempleRegionsView::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("caption", title, engine::Need::Optional);
  bind("eventCurrencyContainer", eventCurrencyContainer, engine::Need::Optional);
}

void BaseTempleRegionsView::OnCreated() {
  // Sets a flag instead of refreshing, so several messages between two steps cost one Refresh.
  const auto refresh = [this](const auto&) { NeedsRefresh(); };
  Listen<AddTempleRegionMessage>(refresh);
  Listen<RemoveRegionMessage>(refresh);
  Listen<WorldMapUpdatedMessage>(refresh);
  Listen<RaidEnded>(refresh);
  Listen<EventsUpdatedEvent>(refresh);  // festivals mark the regions
  Listen<LocaleChanged>(refresh);
  Listen<ViewRaidsEvent>([this](const auto& message) {
    // The event is broadcast, so a screen that is not active must leave it alone.
    if (ActiveAndEnabled()) OnViewRaids(message);
  });
  Listen<ShowAndPlayTempleMessage>([this](const auto& message) {
    // A request for a region of another group is ignored. A newer request replaces one that is
    // still waiting.
    if (std::ranges::count(regionKeys_, message.regionKey) > 0) pendingPlayMissionRequest_ = message;
  });
}

void BaseTempleRegionsView::SetType(TempleType type) {
  regionKeys_ = GetRegionKeys(type);
  NullSafeSetText(title, GetTitle(type));
  Refresh();
}

void BaseTempleRegionsView::ScreenDidAppear() {
  NeedsRefresh();
  TakeQueuedRequest();
}

void BaseTempleRegionsView::TakeQueuedRequest() {
  auto& notifs = LocalPlayer().Get<ClientNotificationsManager>();
  const auto notif =
      std::static_pointer_cast<const PlayMissionEvent>(notifs.NextNotifWithType({typeid(PlayMissionEvent)}));
  if (!notif) return;
  // The notification carries a region ID while cells are found by key, so the active region is
  // needed to translate it. If there is none, the notification goes back to the queue as well.
  const auto region = LocalPlayer().Get<WorldMap>().GetActiveRegionForID(notif->regionID);
  if (region && std::ranges::count(regionKeys_, region->regionKey) > 0)
    pendingPlayMissionRequest_.emplace(region->regionKey, notif->nodeKey);
  else
    notifs.AddNotifWithPriority(notif, NotificationsPriority::High);  // another screen may handle it
}

void BaseTempleRegionsView::OnStep() {
  // The flag is cleared before Refresh runs, so a request made during it is kept for the next
  // step. Refreshing comes before playing because it can replace the cells that PlayPending
  // searches.
  if (std::exchange(needsRefresh_, false)) Refresh();
  if (pendingPlayMissionRequest_ && IsFilled()) PlayPending();
}

void BaseTempleRegionsView::PlayPending() {
  // Needs a waiting request, which OnStep checks. It is removed before the cell is looked up, so a
  // request without a matching cell is dropped and not repeated each frame.
  const ShowAndPlayTempleMessage request = *std::exchange(pendingPlayMissionRequest_, std::nullopt);
  if (BasicRegionCell* cell = FindCell(request.regionKey)) cell->PlayMission(request.nodeKey);
}

void BaseTempleRegionsView::OnViewRaids(const ViewRaidsEvent& message) {
  RaidScreenController::Raids raids;
  std::size_t start = 0;
  for (const std::string& key : regionKeys_) {
    const auto region = LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key);
    if (!region || !region->raidTask()) continue;
    // The start is a position among the raids, not among the regions. If the first of three
    // regions has no raid and the third is requested, raids.size() is 1 at that point, which is
    // where its raid is added next.
    if (region->regionID == message.startRegion) start = raids.size();
    raids.push_back(region->raidTask());
  }
  if (!raids.empty()) RaidScreenController::ShowRaidsOf(std::move(raids), message.startAction, start, true);
}

void BaseTempleRegionsView::ShowEventKeys() {
  SafeSetActive(eventCurrencyContainer, std::ranges::any_of(regionKeys_, [](const std::string& key) {
                  const auto region = LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key);
                  return region && region->GetCurrencyOverride() == "dungeon_event_key";
                }));
}

// --- groups ---

void TempleRegionsView::Bind(engine::Binding& bind) {
  BaseTempleRegionsView::Bind(bind);
  bind.List("scrollView", scrollView).Cells<TempleRegionCell>(this);
  bind("guildPanel", guildPanel, engine::Need::Optional);
}

void TempleRegionsView::BeginScreen() {
  // A fallback for a screen that has no type yet; keys from an earlier SetType are kept.
  if (regionKeys_.empty()) SetType(TempleType::ElementalTemple);
}

void TempleRegionsView::ScreenDidAppear() {
  SafeSetActive(guildPanel, true);  // hides itself if the player has no guild
  BaseTempleRegionsView::ScreenDidAppear();
}

void TempleRegionsView::Refresh() {
  // Open keys go straight into shownKeys_ and the other two groups are appended afterwards, each
  // in its original order. For A locked, B open, C closed and D open the result is B, D, C, A.
  std::vector<std::string> inactive, locked;
  shownKeys_.clear();
  for (const std::string& key : regionKeys_) {
    if (LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key))
      shownKeys_.push_back(key);
    else
      (TempleUnlock(key).IsMet() ? inactive : locked).push_back(key);
  }
  shownKeys_.insert(shownKeys_.end(), inactive.begin(), inactive.end());
  shownKeys_.insert(shownKeys_.end(), locked.begin(), locked.end());
  // Must wait until shownKeys_ is complete, as the number of cells and the key of each one come
  // from it.
  scrollView->RecreateAllCells();
  ShowEventKeys();
}

void TempleRegionsView::ConfigureCellForIndex(TempleRegionCell& cell, int index) {
  cell.SetTemple(shownKeys_.at(static_cast<std::size_t>(index)));
}

// Holds back PlayPending while the list loads; otherwise FindCell could miss the cell and the
// request would be lost.
bool TempleRegionsView::IsFilled() const { return !scrollView->IsLoading(); }

BasicRegionCell* TempleRegionsView::FindCell(std::string_view regionKey) const {
  for (TempleRegionCell* cell : scrollView->GetCells<TempleRegionCell>())
    if (cell->GetRegionKey() == regionKey) return cell;
  return nullptr;
}

// --- single regions ---

void TempleRegionsView_SingleEvent::Bind(engine::Binding& bind) {
  BaseTempleRegionsView::Bind(bind);
  bind("regionCell", regionCell);
  bind("eventDialog", eventDialog, engine::Need::Optional);
  bind.Action("ShowHelp", [this] { ShowHelp(); });
}

void TempleRegionsView_SingleEvent::BeginScreen() {
  if (regionKeys_.empty()) SetType(TempleType::LostDungeon);
}

void TempleRegionsView_SingleEvent::Refresh() {
  // Runs before the early return so that the key display is also updated, and hidden, when the
  // group has no regions.
  ShowEventKeys();
  if (regionKeys_.empty()) return;
  const auto open = std::ranges::find_if(
      regionKeys_, [](const auto& key) { return LocalPlayer().Get<WorldMap>().GetTempleRegionForKey(key) != nullptr; });
  // When several regions are open, the first in the list is shown. The front is valid here because
  // an empty list has already returned.
  const std::string& key = open == regionKeys_.end() ? regionKeys_.front() : *open;
  regionCell->SetTemple(key);  // closed regions show when they open
  // Drops the 7 characters of the prefix, so "region_abc" looks up "abc"; a key without the prefix
  // is used whole.
  const std::string event = key.substr(key.starts_with("region_") ? 7 : 0);
  const bool hasEvent = GameData::Current().dynamicEventDialogData.Has(event);
  SafeSetActive(eventDialog, hasEvent);
  if (hasEvent && eventDialog) eventDialog->InitFromData(event, open != regionKeys_.end());
}

void TempleRegionsView_SingleEvent::ShowHelp() const {
  // All floors have the same mission.
  const std::string floor = GameData::Current().regionSchedulesData[regionCell->GetRegionKey()].GetOr("node1", "");
  // The file name is worked out now and copied into the callback, so the dialog does not depend on
  // this screen or on a later change of region.
  Director().PushDialogWithKey("MissionHelp", [file = NodeTypeData::Of(floor).MissionFileName](
                                                  MissionHelpDialogController& dialog) { dialog.Init(file); });
}

BasicRegionCell* TempleRegionsView_SingleEvent::FindCell(std::string_view regionKey) const {
  // With a single cell, a request for another region of the group gets null, and PlayPending then
  // drops it.
  return regionCell->GetRegionKey() == regionKey ? regionCell.Get() : nullptr;
}

}  // namespace corvane
