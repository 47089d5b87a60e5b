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

/// A recorded battle as the battle's screen wants it: who stood there, stage by stage. No rule runs.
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

/// "Replay": shows what was recorded, step by step, while the player lets it run.
class ReplayVisualizer : public BaseMissionVisualizer {
 public:
  /// A loading screen covers the way. Nothing is named: any picture and any tip.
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
  /// The way in, for a screen of that key. It is prepared before it shows.
  static void Play(const std::string& screenKey, LoadingDestination destination,
                   std::function<void(ReplayVisualizer& screen)> prepare, const std::string& loadingScreenAsset = {},
                   const std::string& loadingScreenTip = {});
  bool IsReplay() const override { return true; }
  void SetAutoplay() override;
  void StartWith(AutoplayState state, AutoplaySpeedSettings speed);
  void OnStageTransitionComplete() override;
  /// Once, at its end.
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
