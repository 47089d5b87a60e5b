#pragma once

#include <functional>
#include <memory>

#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/stage/PlayerCommands.h"
#include "protocol/mission.h"

namespace corvane {

class AutoplayHUD;
class MissionInstance;
class Stagehand;

/// "Combat": a live battle. It shows the events of the battle and passes on the player's commands.
class MissionInstanceVisualizer : public BaseMissionVisualizer {
 public:
  using OnReady = std::function<void(std::shared_ptr<Stagehand>)>;
  /// Opens the battle behind the current or a new loading screen. Calls back when it can start.
  static void AttachToInstance(std::shared_ptr<MissionInstance> mission, OnReady onReady);

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;
  bool OnBackButtonClicked() override;

  void setMissionInstance(std::shared_ptr<MissionInstance> mission);
  const std::shared_ptr<MissionInstance>& getMissionInstance() const { return mission_; }
  /// Leaves the battle, or starts the next one of a new player. Further calls do nothing.
  void DoRemoveScreenActions();
  /// Shows a battle for testers without reporting its result. Runs until the screen closes.
  engine::Routine ShowTestBattle(std::shared_ptr<MissionInfo> info);

  // --- for tutorials ---
  bool ignoreCharacterInput = false;
  /// Sets whether possible targets are marked.
  void ShowTargetArrows(bool shown);

 protected:
  void SetAutoplay() override;
  /// Shows the active unit and its abilities.
  void OnSelect(const QxGukey& uniqueID, const std::vector<std::int32_t>& cooldowns);
  /// Plays an animation with the effects that the unit's definition assigns to its events.
  static void playAnimationForCharacter(const BattleEntity& unit, std::string_view animation,
                                        AnimationSequenceGroup& group);

 private:
  void ListenToBattle();
  bool IsTutorial() const;
  /// True for competitions, which have their own rewards and no chat.
  bool IsCompetition() const;
  bool TutorialAllows(const QxGukey& unit) const;
  void AskPlayer();
  void ToggleAbilities(bool show);
  void HideHUD(bool hide);
  void PlayFidgets();
  void AskToQuit();
  void ShowChat();

  // --- end (BattleEnd.cpp) ---
  static constexpr double lastFall = 0.8;  ///< in seconds; keeps the last death visible at any speed
  void Celebrate();
  void ShowEnd();
  void ShowDefeat(bool quit);
  bool HasPaid() const;
  engine::Routine BuyContinue();
  void LeaveAfterResults();
  engine::Routine ShowResults(QxMission_MissionResultsResponse results);

  std::shared_ptr<MissionInstance> mission_;
  std::unique_ptr<PlayerCommands> commands_;
  engine::Ref<AutoplayHUD> autoplayHUD_;
  engine::Ref<engine::SceneObject> combatEffectsButton_, heroesInfoButton_, chatHud_, bossChatButton_;
  QxGukey preferred_;               // the AI's preferred target
  std::int64_t unsurePayment_ = 0;  // the balance before a payment without an answer
  double victoryCameraSince_ = 0;
  bool allHUDHidden_ = false, arrowsHidden_ = false;
};

}  // namespace corvane
