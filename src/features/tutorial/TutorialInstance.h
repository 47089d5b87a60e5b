#pragma once

#include "account/events.h"
#include "engine/scene/Component.h"
#include "features/tutorial/TutorialXML.h"
#include "foundation/Tracked.h"

namespace corvane {

class ScreenDialogController;
struct TutorialHighlight;

/// What is kept for one command, from its first try until it lets the script go on. Late callbacks are `Bound` to it,
/// so that nobody releases the command of another:
///
///   dialog.onConfirmed = Bound(run.held.get(), [held = run.held.get()] { held->Release(); });
struct TutorialHeld : Tracked {
  /// The script goes on with the next step.
  void Release() { isReleased = true; }
  /// What it waited for has come; after an error the command is executed once more.
  void Unblock(bool wasError) {
    isReleased = true;
    hasError = wasError;
  }

  bool isReleased = false;
  bool hasError = false;
  float timer = 0;  ///< seconds until it is released; 0: no limit
  /// What was counted since it blocks, by the kind of the signal; the last number for `SelectedCharacters`.
  std::array<std::int32_t, 13> counters{};
  std::shared_ptr<TutorialHighlight> highlight;  ///< what it shows; gone with it
  /// Once it is there; it may have closed since.
  std::optional<engine::Ref<ScreenDialogController>> dialog;
};

/// A script that runs.
struct TutorialInstance {
  std::string scriptName;
  std::string questId;  ///< of the quest that began it, if one did
  std::shared_ptr<const TutorialXML> tutorialXML;
  std::int32_t tutorialUID = 0;

  std::size_t scriptCommandIndex = 0;  ///< of the command that runs
  const TutorialCommandBase* currentBlockingCommand = nullptr;
  std::shared_ptr<TutorialHeld> held;     ///< of the command that runs; never null within `Execute` and `IsOver`
  bool isControllingMissionExit = false;  ///< the script leads on from the battle
  bool hasFailed = false;                 ///< its command was reported, and is tried again
};

}  // namespace corvane
