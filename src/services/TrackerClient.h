#pragma once

#include <functional>

#include "services/TrackerRecords.h"

namespace corvane {

/// Reports users, purchases and changed ids to the publisher's tracking service. Does not store or repeat reports.
class TrackerClient {
 public:
  /// Called once, with an error text after a failure.
  using WhenDone = std::function<void(const std::optional<std::string>& error)>;

  explicit TrackerClient(std::string url) : url_(std::move(url)) {}

  void TrackUserSignedIn(const TrackerUserSignedInDto& record, WhenDone whenDone = {}) const {
    Call("TrackUserSignedIn", record, std::move(whenDone));
  }
  void TrackUserUpdated(const TrackerUserUpdatedDto& record, WhenDone whenDone = {}) const {
    Call("TrackUserUpdated", record, std::move(whenDone));
  }
  void TrackUserUidUpdated(const TrackerUserUidUpdatedDto& record, WhenDone whenDone = {}) const {
    Call("TrackUidUpdated", record, std::move(whenDone));
  }
  void TrackUserDeposit(const TrackerUserUpdatedDto& record, WhenDone whenDone = {}) const {
    Call("TrackUserDeposit", record, std::move(whenDone));
  }

 private:
  template <class Record>
  void Call(const char* method, const Record& record, WhenDone whenDone) const {
    SimpleJsonWriter json;
    record.ToJson(json);
    Send(method, json.ToString(), std::move(whenDone));
  }
  void Send(const char* method, std::string text, WhenDone whenDone) const;

  std::string url_;
};

}  // namespace corvane
