#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/flow/BaseMissionData.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "ui/screens/LoadScreenController.h"

namespace corvane {

class AutoplayHUD;
class ReplayData;

/// The units and stages of a recorded battle for the battle screen. It runs no rules.
class ReplayMission final : public BaseMissionData {
 public:
  explicit ReplayMission(std::shared_ptr<ReplayData> replay);
  const ReplayData& Replay() const { return *replay_; }

  void preStageBegin() override;
  void incCurrentStage() { ++currentStage_; }
  void toggleAutoplay() {
    autoPlayState = autoPlayState == AutoplayState::Active ? AutoplayState::Off : AutoplayState::Active;
  }

 private:
  const std::shared_ptr<ReplayData> replay_;
};

/// "Replay": plays a recorded battle step by step.
class ReplayVisualizer : public BaseMissionVisualizer {
 public:
  /// Opens the replay behind a loading screen. By default its picture and tips are random.
  static void PlayReplay(std::shared_ptr<ReplayData> replay, const std::string& customLoadingScreenAsset = {},
                         const std::string& customLoadingScreenTip = {});

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;
  bool OnBackButtonClicked() override;

  void setReplayData(std::shared_ptr<ReplayData> replay);
  virtual void quitReplay() { DoPopScreen(); }

 protected:
  /// Opens a screen with this key after everything is prepared.
  static void Play(const std::string& screenKey, LoadingDestination destination,
                   std::function<void(ReplayVisualizer& screen)> prepare, const std::string& loadingScreenAsset = {},
                   const std::string& loadingScreenTip = {});
  bool IsReplay() const override { return true; }
  void SetAutoplay() override;
  void StartWith(AutoplayState state, AutoplaySpeedSettings speed);
  void OnStageTransitionComplete() override;
  /// Ends the playback and shows the result. Further calls do nothing.
  void CompleteReplay();
  virtual void ShowResult();

 private:
  void ShowSpeed();
  void ShowHealthAtBeginning();

  engine::Ref<AutoplayHUD> autoplayHUD_;
  engine::Ref<engine::SceneObject> chatHud_;
  std::shared_ptr<ReplayMission> mission_;
  std::size_t currentReplayGroupIndex_ = 0;
  bool didFakeWait_ = false;
  bool replayComplete_ = false;
};

}  // namespace corvane
