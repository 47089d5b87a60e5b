#include "battleview/replays/ReplayDialogs.h"

#include <set>

#include "account/ClientAccountData.h"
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
#include "net/ClientTime.h"
#include "ui/CharacterPortraitContainer.h"
#include "ui/PlayerInfoPanel.h"
#include "ui/SafeSetActive.h"
#include "ui/ScreenDirector.h"
#include "ui/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

// --- one of the list ---

void ScrollViewContentCellReplay::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("viewButton", viewButton_);
  bind("deleteButton", deleteButton_);
  bind("replayName", replayName_);
  bind("replayDate", replayDate_, Need::Optional);
  bind("resultText", resultText_, Need::Optional);
}

void ScrollViewContentCellReplay::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  viewButton_->onClick.Add([this] { OnViewClicked(); });
  deleteButton_->onClick.Add([this] { Services::Get<ReplayManager>().DeleteEntry(QxGukey(replayID_)); });
}

void ScrollViewContentCellReplay::ConfigureForReplayManagerEntry(const ReplayManagerEntry& entry) {
  replayID_ = entry.uniqueID;
  NullSafeSetText(replayName_, AsTyped(entry.name));
  NullSafeSetText(replayDate_, Culture::Current().Format("{0:g}", {entry.savedDate}));
  NullSafeSetTextFromLoc(resultText_, entry.playerWon ? "label_win" : "label_loss");
}

void ScrollViewContentCellReplay::OnViewClicked() const {
  if (auto replay = Services::Get<ReplayManager>().Load(replayID_)) ReplayVisualizer::PlayReplay(std::move(replay));
}

// --- the list ---

void ReplayListDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<ScrollViewContentCellReplay>(this);
}

void ReplayListDialogController::OnCreated() {
  Listen<ReplayDeletedMessage>([this](const auto&) { RefreshItems(*scrollView_, EntriesToList()); });
}

void ReplayListDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  if (Session::Current().HasLocalPlayer()) ShowItems(*scrollView_, EntriesToList());
}

std::vector<ReplayManagerEntry> ReplayListDialogController::EntriesToList() {
  // Battles of raids are fought ahead: nobody shall see how they end.
  std::set<std::string> stillToCome;
  for (const auto& region : LocalPlayer().Get<WorldMap>().ActiveRegions())
    if (const auto& raid = region->raidTask())
      for (const auto& segment : raid->GetSegments())
        if (segment.endDate > ClientTime::CurrentTime()) stillToCome.insert(segment.ticket.ToString());
  std::vector<ReplayManagerEntry> entries = Services::Get<ReplayManager>().sortedEntries();
  std::erase_if(entries, [&](const auto& entry) { return stillToCome.contains(entry.uniqueID.ToString()); });
  return entries;
}

// --- somebody else's ---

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

// --- the end ---

namespace {

bool HasOpponent(MissionType type) {
  using enum MissionType;
  constexpr MissionType duels[] = {FriendlyBattle, Arena, GuildWarPvP, GuildWar2PvP, Tournament};
  return std::ranges::count(duels, type) > 0;
}

void ShowTeam(const std::vector<engine::Ref<CharacterPortraitContainer>>& portraits, const Team* team) {
  for (std::size_t i = 0; i < portraits.size(); ++i) {
    const bool isThere = team && i < team->getAllEntities().size();
    SafeSetActive(portraits[i], isThere);
    if (isThere) portraits[i]->setCharacter(team->getAllEntities()[i]);
  }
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
  NullSafeSetText(missionNameText_, result.info->missionName);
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
