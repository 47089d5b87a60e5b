#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"
#include "protocol/timeddialogs.h"

namespace corvane {

/// Dialogs that come up by themselves when a main screen shows: events, offers, calendars. The server says which there
/// are for the player, and the table "timed_dialogs" when each may show.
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
  /// Writes down those of the server, or all that the table has.
  void Debug_ListAllDialogs(bool scheduledOnly) const;

 private:
  void OnDialogsUpdate(const QxTimedDialogs_StatusMessage& message);
  /// False if the dialog's row has nothing to show.
  bool ShowDialog(std::size_t index);
  void NoteShown(const std::string& dialogID);

  ClientAccountData& account_;
  std::int32_t POP_UP_FREQ_SECONDS = 20;
  std::vector<Dialog> dialogsScheduled_;
  DateTime lastDialogShownTime_;
  std::size_t curInd_ = 0;  // of the last one shown
};

}  // namespace corvane
