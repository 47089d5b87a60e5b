#pragma once

#include "engine/Routine.h"
#include "features/tutorial/TutorialInstance.h"
#include "foundation/EventManager.h"
#include "ui/RunningTutorials.h"

namespace corvane {

/// Runs tutorial scripts, several at the same time. Each script executes its commands until one blocks. Scripts are
/// started by `QuestTutorialEvent`, or directly:
///
///   TutorialManager::Instance().PlayTutorial("first_battle");
class TutorialManager final : public RunningTutorials, public Tracked {
 public:
  TutorialManager();
  static TutorialManager& Instance();
  void OnLogout() override;

  /// Does nothing if the script doesn't exist or tutorials are disabled in this build. Scripts started by another
  /// script begin in the next step.
  void PlayTutorial(const std::string& resourceName, bool startImmediately = true, const std::string& questId = {});
  /// The same for a script that is already loaded.
  void PlayTutorial(std::shared_ptr<const TutorialXML> script, const std::string& name, bool startImmediately = true,
                    const std::string& questId = {});
  void EndAllTutorials() override;

  bool ScriptIsActive() const override { return !tutorialInstances_.empty(); }
  std::vector<std::string> ActiveScriptList() const;
  /// Removes items from the account that the server has taken away during or after a tutorial.
  static void RemoveFromAccount(const std::vector<QxGukey>& heroes, const std::vector<QxGukey>& equipment);
  /// Reports an event of the script to the telemetry.
  static void ReportTutorial(const TutorialInstance& run, const std::string& event);

  // --- answers for screens, in TutorialQuestions.cpp ---
  bool ClearsProposedHeroes() const override { return clearPrePopulatedHeroes_; }
  bool HidesCombatArrows() const override { return hideCombatArrows_; }
  bool IgnoresInventoryCheck() const override;
  bool CanClickCharacter(std::string_view xmlName) const override;
  bool ControlsMissionExit() const override;
  std::string GetTutorialMissionKey() const override;
  void LaunchTutorialMission(const std::string& questKey, std::function<void()> leaveScreens) override;
  void SetMissionLaunch(bool clearPrePopulatedHeroes, bool hideCombatArrows) {
    clearPrePopulatedHeroes_ = clearPrePopulatedHeroes;
    hideCombatArrows_ = hideCombatArrows;
  }

  // --- overlay, used by one script at a time, in TutorialHighlights.cpp ---
  bool SpotlightIsShowing() const override;
  std::shared_ptr<void> TempHideInputBlocker() override;
  /// Must be called before a command draws. Another script that used the overlay continues after its highlight.
  void claimTutorialOverlayForTutorial(TutorialInstance& run);
  /// Blocks all taps. If `useClear` is set, nothing is visible.
  void ShowInputBlocker(bool useClear);

 private:
  using Run = std::shared_ptr<TutorialInstance>;

  engine::Routine RunScripts();
  void Tick(float seconds);
  bool StepAll(float seconds);
  void UpdateInstance(TutorialInstance& run, float seconds);
  static bool IsReleased(TutorialInstance& run, float seconds);
  void endCurrentBlockingCommand(TutorialInstance& run);
  void EndTutorial(const Run& run);
  void Count(const TutorialSignal& signal);
  void OnOfferCellIsReady(const std::string& offerID);
  void ResetOverlay();
  void RestoreScreens();

  std::vector<Run> tutorialInstances_, addedTutorials_, endedTutorials_;
  const TutorialInstance* overlayOwnerInstance_ = nullptr;
  bool resetTutorialOverlay_ = false;
  std::int32_t nextTutorialUID_ = 1;
  bool clearPrePopulatedHeroes_ = false, hideCombatArrows_ = false;
  bool inUpdate_ = false, wasSignalled_ = false;
  engine::RoutineHandle running_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace corvane
