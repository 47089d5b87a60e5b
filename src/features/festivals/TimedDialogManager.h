#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"
#include "protocol/timeddialogs.h"

namespace corvane {

/// Shows dialogs automatically when a main screen appears: events, offers, calendars. The server decides which ones the
/// player gets, the table "timed_dialogs" when they may appear.
class TimedDialogManager final : public FeatureManager {
 public:
  using Dialog = QxTimedDialogs_DialogData;

  explicit TimedDialogManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  /// Shows the next dialog that is allowed at `location`, "worldmap" or "outpost", and has something to show. Starts
  /// after the one shown last. Returns its ID, or an empty text if nothing was shown.
  std::string TriggerNextDialog(std::string_view location);
  bool CanTriggerAnyDialog() const;
  bool CanTriggerDialog(const Dialog& dialog, std::string_view location) const;
  /// Logs the dialogs from the server, or all in the table.
  void Debug_ListAllDialogs(bool scheduledOnly) const;

 private:
  void OnDialogsUpdate(const QxTimedDialogs_StatusMessage& message);
  /// Returns false if there is nothing to show.
  bool ShowDialog(std::size_t index);
  void NoteShown(const std::string& dialogID);

  ClientAccountData& account_;
  std::int32_t POP_UP_FREQ_SECONDS = 20;
  std::vector<Dialog> dialogsScheduled_;
  DateTime lastDialogShownTime_;
  std::size_t curInd_ = 0;  // index of the last one shown
};

}  // namespace corvane
