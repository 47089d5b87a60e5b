#pragma once

#include <functional>
#include <string>
#include <vector>

#include "account/FeatureManager.h"

namespace corvane {

class QxEvents_EventsUpdateMessage;

/// The player's current and next events, and the server's timetables.
class AccountEvents final : public FeatureManager {
 public:
  explicit AccountEvents(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  const std::vector<std::string>& GetActiveEventIDs() const { return activeEventIDs_; }
  const std::vector<std::string>& GetNextEventIDs() const { return nextEventIDs_; }
  const std::string& GetNextEventID() const { return nextEventID_; }
  void LoadEventsInformation(std::function<void(bool success)> callback = nullptr);
  /// The login loads the timetables, but they cover only a few days.
  void RefreshTimetables();
  void DEBUG_PrintEvents() const;

 private:
  void OnEvents(const QxEvents_EventsUpdateMessage& message);

  std::vector<std::string> activeEventIDs_, nextEventIDs_;
  std::string nextEventID_;
};

}  // namespace corvane
