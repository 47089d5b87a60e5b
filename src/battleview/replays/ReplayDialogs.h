#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battleview/replays/ReplayManager.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class BattleEntity;
class CharacterPortraitContainer;
class MissionInfo;
class PlayerInfoPanel;
class QxGuildWar_DefenseEvent;

/// An entry of the list: a battle stored on this device, or an attack on the player's defence.
struct ReplayListData {
  using DefenseEvent = std::shared_ptr<const QxGuildWar_DefenseEvent>;
  ReplayManagerEntry entry;
  DefenseEvent defenseEvent;  ///< null for stored battles
  DateTime timestamp;
};

class ScrollViewContentCellReplay : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ConfigureForReplayManagerEntry(const ReplayManagerEntry& entry);
  void ConfigureForDefenseEvent(ReplayListData::DefenseEvent event);

 private:
  void Configure(DateTime date, bool won);
  void OnViewClicked() const;
  void OnShareClicked();

  engine::Ref<engine::Button> viewButton_, shareButton_, deleteButton_;
  engine::Ref<engine::Text> replayName_, replayDate_, resultText_;
  engine::Color wonColor_, lostColor_;
  QxGukey replayID_;
  ReplayListData::DefenseEvent defenseEvent_;
};

enum class ReplayListDialogControllerMode { AllSavedReplays, GuildWarDefense };

/// "ReplayList": the stored battles, newest first, or those of the guild war, oldest first.
class ReplayListDialogController : public ScreenDialogController,
                                   public ItemsOf<ScrollViewContentCellReplay, ReplayListData> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// `events` are the attacks known to the war.
  void SetMode(ReplayListDialogControllerMode mode, std::vector<QxGuildWar_DefenseEvent> events = {});

 private:
  void Show(ScrollViewContentCellReplay& cell, const ReplayListData& item) override;
  void Fill();
  std::vector<ReplayListData> EntriesToList() const;
  static std::vector<ReplayListData> AllSaved();

  engine::Ref<engine::Text> titleText_;
  engine::Ref<ScrollViewContentController> scrollView_;
  ReplayListDialogControllerMode mode_ = ReplayListDialogControllerMode::AllSavedReplays;
  std::vector<ReplayListData::DefenseEvent> defenseEvents_;
};

/// "ReplayViewShareDialog": loads a battle shared by another player.
class ReplayViewShareDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetReplayID(const QxGukey& id);

 private:
  void OnRetryClicked();
  void DownloadFinished(std::shared_ptr<ReplayData> replay);

  engine::Ref<engine::Text> statusLabel_;
  engine::Ref<engine::Button> viewButton_, retryButton_;
  QxGukey replayID_;
  std::shared_ptr<ReplayData> loadedReplayData_;
};

/// "ReplayComplete": the players and the winner.
class ReplayCompleteDialogController : public ScreenDialogController {
 public:
  struct Result {
    std::shared_ptr<MissionInfo> info;
    QxGukey playerID = {};
    QxGukey opponentID = {};  ///< empty if there is none
    bool playerWon = false;
  };
  /// Calls back after it was closed.
  static void Show(Result result, std::function<void()> onDone);

  void Bind(engine::Binding& bind) override;
  void show(const Result& result);

 private:
  using Portraits = std::vector<engine::Ref<CharacterPortraitContainer>>;
  engine::Ref<engine::Text> missionNameText_, playerVictoryText_, playerDefeatText_, opponentVictoryText_, vsText_;
  Portraits playerContainers_, enemyContainers_;
  engine::Ref<PlayerInfoPanel> playerInfoPanel_, opponentPlayerInfoPanel_;
};

}  // namespace corvane
