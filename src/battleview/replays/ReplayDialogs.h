#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battleview/replays/ReplayManager.h"
#include "ui/ScreenDialogController.h"
#include "ui/ScrollViewContentController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class BattleEntity;
class CharacterPortraitContainer;
class MissionInfo;
class PlayerInfoPanel;

class ScrollViewContentCellReplay : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ConfigureForReplayManagerEntry(const ReplayManagerEntry& entry);

 private:
  void OnViewClicked() const;

  engine::Ref<engine::Button> viewButton_, deleteButton_;
  engine::Ref<engine::Text> replayName_, replayDate_, resultText_;
  QxGukey replayID_;
};

/// "ReplayList": the battles that were kept, the newest first.
class ReplayListDialogController : public ScreenDialogController,
                                   public ItemsOf<ScrollViewContentCellReplay, ReplayManagerEntry> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Show(ScrollViewContentCellReplay& cell, const ReplayManagerEntry& entry) override {
    cell.ConfigureForReplayManagerEntry(entry);
  }
  static std::vector<ReplayManagerEntry> EntriesToList();
  engine::Ref<ScrollViewContentController> scrollView_;
};

/// "ReplayViewShareDialog": loads a battle that another player has shared.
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

/// "ReplayComplete": who fought, and who won.
class ReplayCompleteDialogController : public ScreenDialogController {
 public:
  struct Result {
    std::shared_ptr<MissionInfo> info;
    QxGukey playerID = {};
    QxGukey opponentID = {};  ///< empty without one
    bool playerWon = false;
  };
  /// Calls back when it has closed.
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
