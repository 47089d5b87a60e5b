#include "battleview/replays/ReplayDialogs.h"

#include <set>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/show/ReplayData.h"
#include "battle/units/BattleEntity.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Culture.h"
#include "foundation/LocalTime.h"
#include "net/ClientTime.h"
#include "protocol/account.h"
#include "protocol/guildwar.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

// --- list entries ---

void ScrollViewContentCellReplay::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("viewButton", viewButton_);
  bind("shareButton", shareButton_, Need::Optional);
  bind("deleteButton", deleteButton_);
  bind("replayName", replayName_);
  bind("replayDate", replayDate_, Need::Optional);
  bind("resultText", resultText_, Need::Optional);
  bind.Value("lostColor", lostColor_);
}

void ScrollViewContentCellReplay::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  if (resultText_) wonColor_ = resultText_->GetColor();
  viewButton_->onClick.Add([this] { OnViewClicked(); });
  if (shareButton_) shareButton_->onClick.Add([this] { OnShareClicked(); });
  deleteButton_->onClick.Add([this] { Services::Get<ReplayManager>().DeleteEntry(QxGukey(replayID_)); });
}

void ScrollViewContentCellReplay::ConfigureForReplayManagerEntry(const ReplayManagerEntry& entry) {
  replayID_ = entry.uniqueID;
  defenseEvent_ = nullptr;
  NullSafeSetText(replayName_, AsTyped(entry.name));
  Configure(entry.savedDate, entry.playerWon);
}

void ScrollViewContentCellReplay::ConfigureForDefenseEvent(ReplayListData::DefenseEvent event) {
  replayID_ = event->attackerReplayID;
  defenseEvent_ = event;
  NullSafeSetText(replayName_, "...");
  Configure(event->timestamp, event->defenseSuccess);
  const auto show = [this, event](bool, const std::vector<const QxAccount_PlayerSummary*>& players) {
    if (defenseEvent_ != event) return;  // the cell shows another battle now
    if (players.empty() || !players.front())
      return NullSafeSetTextFromLoc(replayName_, "guildwar_replay_default_title");
    NullSafeSetTextFromLoc(replayName_, "guildwar_replay_vs_title",
                           {AsTyped(players.front()->accountName), AsTyped(LocalPlayer().AccountName())});
  };
  GlobalDataCache::getPlayerData({event->attackerAccountID.ToString()}, Bound(this, show), TapShieldType::None);
}

void ScrollViewContentCellReplay::Configure(DateTime date, bool won) {
  NullSafeSetText(replayDate_, Culture::Current().Format("{0:g}", {LocalTime(date)}));
  NullSafeSetTextFromLoc(resultText_, won ? "label_win" : "label_loss");
  if (resultText_) resultText_->SetColor(won ? wonColor_ : lostColor_);
  SafeSetActive(deleteButton_, !defenseEvent_);
  const bool hasReplay = !replayID_.IsEmpty();  // simulated attacks have none
  SafeSetActive(viewButton_, hasReplay);
  SafeSetActive(shareButton_, hasReplay && ReplayManager::CanShare());
  if (shareButton_) shareButton_->SetInteractable(true);
}

void ScrollViewContentCellReplay::OnViewClicked() const {
  if (!defenseEvent_) return Services::Get<ReplayManager>().PlayEntryWithGukey(replayID_);
  ScreenDirector::Director().PushDialogWithKey(
      "ReplayViewShareDialog", [id = replayID_](ReplayViewShareDialog& dialog) { dialog.SetReplayID(id); });
}

void ScrollViewContentCellReplay::OnShareClicked() {
  shareButton_->SetInteractable(false);
  if (defenseEvent_) return EventManager::Fire(ShareReplay(replayID_));  // the attacker has uploaded it
  auto retry = Bound(this, [this, id = replayID_] {
    if (replayID_ == id) shareButton_->SetInteractable(true);
  });
  const auto tell = [id = replayID_, retry = std::move(retry)](bool success) mutable {
    success ? EventManager::Fire(ShareReplay(id)) : retry();
  };
  Services::Get<ReplayManager>().UploadReplay(replayID_, tell);
}

// --- list ---

void ReplayListDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("titleText", titleText_, Need::Optional);
  bind.List("scrollView", scrollView_).Cells<ScrollViewContentCellReplay>(this);
}

void ReplayListDialogController::OnCreated() {
  Listen<ReplayDeletedMessage>([this](const auto&) { RefreshItems(*scrollView_, EntriesToList()); });
}

void ReplayListDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  Fill();
}

void ReplayListDialogController::Fill() {
  const bool isWar = mode_ == ReplayListDialogControllerMode::GuildWarDefense;
  NullSafeSetTextFromLoc(titleText_, isWar ? "replay_title_war_replays" : "replay_title_saved_replays");
  if (Session::Current().HasLocalPlayer()) ShowItems(*scrollView_, EntriesToList());
}

void ReplayListDialogController::SetMode(ReplayListDialogControllerMode mode,
                                         std::vector<QxGuildWar_DefenseEvent> events) {
  mode_ = mode;
  defenseEvents_.clear();
  for (QxGuildWar_DefenseEvent& event : events) {
    const bool isKnown =
        !event.attackerReplayID.IsEmpty() && std::ranges::any_of(defenseEvents_, [&](const auto& known) {
          return known->attackerReplayID == event.attackerReplayID;
        });
    if (!isKnown) defenseEvents_.push_back(std::make_shared<QxGuildWar_DefenseEvent>(std::move(event)));
  }
  Fill();
}

void ReplayListDialogController::Show(ScrollViewContentCellReplay& cell, const ReplayListData& item) {
  if (item.defenseEvent)
    cell.ConfigureForDefenseEvent(item.defenseEvent);
  else
    cell.ConfigureForReplayManagerEntry(item.entry);
}

std::vector<ReplayListData> ReplayListDialogController::AllSaved() {
  std::vector<ReplayListData> items;
  for (const ReplayManagerEntry& entry : Services::Get<ReplayManager>().sortedEntries())
    items.push_back({entry, nullptr, entry.savedDate});
  return items;
}

std::vector<ReplayListData> ReplayListDialogController::EntriesToList() const {
  std::vector<ReplayListData> items = AllSaved();
  if (mode_ == ReplayListDialogControllerMode::GuildWarDefense) {
    using enum MissionType;
    constexpr MissionType war[] = {GuildWarPvE, GuildWarPvP, GuildWar2PvE, GuildWar2PvP};
    std::erase_if(items, [&](const auto& item) { return std::ranges::count(war, item.entry.missionType) == 0; });
    for (const auto& event : defenseEvents_) items.push_back({{}, event, event->timestamp});
    std::ranges::stable_sort(items, {}, &ReplayListData::timestamp);
    return items;
  }
  // Raid battles are simulated in advance, so hide those that the player has not reached yet.
  std::set<std::string> stillToCome;
  for (const auto& region : LocalPlayer().Get<WorldMap>().ActiveRegions())
    if (const auto& raid = region->raidTask())
      for (const auto& segment : raid->GetSegments())
        if (segment.endDate > ClientTime::CurrentTime()) stillToCome.insert(segment.ticket.ToString());
  std::erase_if(items, [&](const auto& item) { return stillToCome.contains(item.entry.uniqueID.ToString()); });
  return items;
}

// --- shared replays ---

void ReplayViewShareDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("statusLabel", statusLabel_);
  bind("viewButton", viewButton_);
  bind("retryButton", retryButton_);
}

void ReplayViewShareDialog::OnCreated() {
  viewButton_->onClick.Add([this] {
    if (loadedReplayData_) ReplayVisualizer::PlayReplay(loadedReplayData_);
  });
  retryButton_->onClick.Add([this] { OnRetryClicked(); });
}

void ReplayViewShareDialog::SetReplayID(const QxGukey& id) {
  replayID_ = id;
  OnRetryClicked();
}

void ReplayViewShareDialog::OnRetryClicked() {
  NullSafeSetTextFromLoc(statusLabel_, "replays_loadingreplay");
  viewButton_->SetInteractable(false);
  SafeSetActive(retryButton_, false);
  if (replayID_.IsEmpty() || loadedReplayData_) return;
  Services::Get<ReplayManager>().DownloadReplay(
      replayID_, Bound(this, [this](std::shared_ptr<ReplayData> replay) { DownloadFinished(std::move(replay)); }));
}

void ReplayViewShareDialog::DownloadFinished(std::shared_ptr<ReplayData> replay) {
  loadedReplayData_ = std::move(replay);
  if (loadedReplayData_)
    NullSafeSetTextFromLoc(statusLabel_, "replays_readytoview", {AsTyped(loadedReplayData_->name)});
  else
    NullSafeSetTextFromLoc(statusLabel_, "replays_failedtoload");
  viewButton_->SetInteractable(loadedReplayData_ != nullptr);
  SafeSetActive(retryButton_, !loadedReplayData_);
}

// --- end ---

namespace {

bool HasOpponent(MissionType type) {
  using enum MissionType;
  constexpr MissionType duels[] = {FriendlyBattle, Arena, GuildWarPvP, GuildWar2PvP, Tournament};
  return std::ranges::count(duels, type) > 0;
}

void ShowTeam(const std::vector<engine::Ref<CharacterPortraitContainer>>& portraits, const Team* team) {
  ShowCharacters(portraits, team ? team->getAllEntities() : std::vector<std::shared_ptr<BattleEntity>>());
}

}  // namespace

void ReplayCompleteDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("missionNameText", missionNameText_);
  bind("playerVictoryText", playerVictoryText_);
  bind("playerDefeatText", playerDefeatText_);
  bind("opponentVictoryText", opponentVictoryText_);
  bind("vsText", vsText_, Need::Optional);
  bind("playerContainers", playerContainers_);
  bind("enemyContainers", enemyContainers_);
  bind("playerInfoPanel", playerInfoPanel_, Need::Optional);
  bind("opponentPlayerInfoPanel", opponentPlayerInfoPanel_, Need::Optional);
}

void ReplayCompleteDialogController::Show(Result result, std::function<void()> onDone) {
  ScreenDirector::Director().PushDialogWithKey(
      "ReplayComplete",
      [result = std::move(result), onDone = std::move(onDone)](ReplayCompleteDialogController& dialog) {
        dialog.show(result);
        dialog.onConfirmed = dialog.onCancelled = onDone;
      });
}

void ReplayCompleteDialogController::show(const Result& result) {
  NullSafeSetText(missionNameText_, AsTyped(result.info->missionName));
  for (const auto& label : {playerVictoryText_, playerDefeatText_, opponentVictoryText_}) SafeSetActive(label, false);
  const auto say = [](const engine::Ref<engine::Text>& label, const char* key) {
    SafeSetActive(label, true);
    NullSafeSetTextFromLoc(label, key);
  };
  if (playerInfoPanel_) playerInfoPanel_->setPlayer(result.playerID.ToString(), true, true);
  ShowTeam(playerContainers_, result.info->primaryTeam.get());

  const bool isDuel = HasOpponent(result.info->missionType) && !result.opponentID.IsEmpty();
  SafeSetActive(vsText_, isDuel);
  SafeSetActive(opponentPlayerInfoPanel_, isDuel);
  ShowTeam(enemyContainers_,
           isDuel && !result.info->stages.empty() ? result.info->stages.back().opposingTeam.get() : nullptr);
  if (isDuel) {
    if (opponentPlayerInfoPanel_) opponentPlayerInfoPanel_->setPlayer(result.opponentID.ToString(), true, true);
    say(result.playerWon ? playerVictoryText_ : opponentVictoryText_, "replay_complete_winner");
  } else if (result.playerWon) {
    say(playerVictoryText_, "worldmap_raid_victory");
  } else {
    say(playerDefeatText_, "worldmap_raid_defeat");
  }
}

}  // namespace corvane
