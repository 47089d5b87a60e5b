#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/Routine.h"
#include "net/CommsManager.h"
#include "protocol/base.h"

namespace corvane {

/// A request, from its creation to its end.
struct CommsManagerRequest {
  std::unique_ptr<QxServerRequest> message;
  double timeout;                          ///< seconds
  const MessageClass* expected = nullptr;  ///< class of the response; null if nobody waits for it
  std::function<void(ResponseResult, QxServerResponse*)> finish = nullptr;  ///< called once
  std::shared_ptr<void> shield = nullptr;
  bool belongsToLogin = false;
  bool isRepeated = false;  ///< by its caller, if the connection is lost

  double elapsed = 0;  ///< seconds since it was sent
  bool sent = false;
  std::optional<engine::OutsideWork> awaited = std::nullopt;  ///< set while a response is awaited
};

/// Requests that wait for a response. Errors of a callback do not affect the others.
class InProgressRequests {
 public:
  /// Assigns an unused id to the request.
  void Add(std::shared_ptr<CommsManagerRequest> request);

  /// Returns false if no request has the response's id.
  bool Answer(QxServerResponse& response);
  /// Advances the time of sent requests and fails those that exceed their timeout.
  void Tick(double seconds);
  void CancelSent() { Cancel(true); }
  void CancelUnsent() { Cancel(false); }

  std::size_t Total() const { return requests_.size(); }
  /// Sorted by id. Returns a copy, because callbacks may add requests.
  std::vector<std::shared_ptr<CommsManagerRequest>> All() const;

 private:
  void Cancel(bool sent);

  std::map<std::uint16_t, std::shared_ptr<CommsManagerRequest>> requests_;
  std::uint16_t nextRequestId_ = 1;
};

}  // namespace corvane
