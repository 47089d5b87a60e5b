#pragma once

#include "account/events.h"
#include "engine/scene/Component.h"
#include "features/tutorial/TutorialXML.h"
#include "foundation/Tracked.h"

namespace corvane {

class ScreenController;
class ScreenDialogController;
struct TutorialHighlight;

/// State of one command, from its first attempt until the script continues. Bind late callbacks to it, so that they
/// cannot release a later command:
///
///   dialog.onConfirmed = Bound(run.held.get(), [held = run.held.get()] { held->Release(); });
struct TutorialHeld : Tracked {
  /// The script continues in the next step.
  void Release() { isReleased = true; }
  /// Ends the wait. After an error the command is executed again.
  void Unblock(bool wasError) {
    isReleased = true;
    hasError = wasError;
  }

  bool isReleased = false;
  bool hasError = false;
  float timer = 0;               ///< seconds until it is released; 0 for no limit
  std::shared_ptr<void> shield;  ///< blocks taps until the script continues after a reconnect
  /// Signals counted while the command blocks, by kind. For `SelectedCharacters` it is the latest number instead.
  std::array<std::int32_t, 13> counters{};
  std::shared_ptr<TutorialHighlight> highlight;  ///< what the command shows; removed with it
  /// Set when the dialog has opened. The reference becomes null when it closes.
  std::optional<engine::Ref<ScreenDialogController>> dialog;
};

/// A running script.
struct TutorialInstance {
  std::string scriptName;
  std::string questId;  ///< the quest that started it, if any
  std::shared_ptr<const TutorialXML> tutorialXML;
  std::int32_t tutorialUID = 0;

  std::size_t scriptCommandIndex = 0;  ///< index of the current command
  const TutorialCommandBase* currentBlockingCommand = nullptr;
  std::shared_ptr<TutorialHeld> held;  ///< state of the current command; never null in `Execute` and `IsOver`
  /// The screen that the script explains, from its first highlight. The script ends when the player leaves it.
  std::optional<engine::Ref<ScreenController>> screen;
  bool isControllingMissionExit = false;  ///< the script decides what follows the battle
  bool hasFailed = false;                 ///< the error of the current command was already logged
};

}  // namespace corvane
