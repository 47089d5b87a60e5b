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

/// "Combat": a battle as it is fought. It shows what the battle tells it, and tells the battle what the player wants.
class MissionInstanceVisualizer : public BaseMissionVisualizer {
 public:
  using OnReady = std::function<void(std::shared_ptr<Stagehand>)>;
  /// Opens it behind a loading screen, the one that is up already or a new one. Calls back once the battle can begin.
  static void AttachToInstance(std::shared_ptr<MissionInstance> mission, OnReady onReady);

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void EndScreen() override;
  void OnStep() override;
  bool OnBackButtonClicked() override;

  void setMissionInstance(std::shared_ptr<MissionInstance> mission);
  const std::shared_ptr<MissionInstance>& getMissionInstance() const { return mission_; }
  /// Leaves the battle.
  void DoRemoveScreenActions();
  /// For testers: here and now, with a result that nobody hears of. It never ends.
  engine::Routine ShowTestBattle(std::shared_ptr<MissionInfo> info);

  // --- for tutorials ---
  bool ignoreCharacterInput = false;
  /// Whether those who can be aimed at are marked.
  void ShowTargetArrows(bool shown);

 protected:
  void SetAutoplay() override;
  /// Shows whose turn it is, and what that unit can do.
  void OnSelect(const QxGukey& uniqueID, const std::vector<std::int32_t>& cooldowns);
  /// A figure's movement, with the effects that its definition ties to moments of it.
  static void playAnimationForCharacter(const BattleEntity& unit, std::string_view animation,
                                        AnimationSequenceGroup& group);

 private:
  void ListenToBattle();
  bool IsTutorial() const;
  /// Others play for prizes of their own, and without help from outside.
  bool IsCompetition() const;
  bool TutorialAllows(const QxGukey& unit) const;
  void AskPlayer();
  void ToggleAbilities(bool show);
  void HideHUD(bool hide);
  void PlayFidgets();
  void AskToQuit();
  void ShowChat();

  // --- the end (BattleEnd.cpp) ---
  static constexpr double lastFall = 0.8;  ///< in seconds; the player wants to see it, however fast the battle was
  void Celebrate();
  void ShowEnd();
  void ShowDefeat(bool quit);
  engine::Routine BuyContinue();
  void LeaveAfterResults();
  engine::Routine ShowResults(QxMission_MissionResultsResponse results);

  std::shared_ptr<MissionInstance> mission_;
  std::unique_ptr<PlayerCommands> commands_;
  engine::Ref<AutoplayHUD> autoplayHUD_;
  engine::Ref<engine::SceneObject> combatEffectsButton_, heroesInfoButton_, chatHud_, bossChatButton_;
  QxGukey preferred_;  // whom the AI shall strike
  double victoryCameraSince_ = 0;
  bool allHUDHidden_ = false, arrowsHidden_ = false;
};

}  // namespace corvane
