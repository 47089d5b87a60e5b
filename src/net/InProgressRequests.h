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

/// A request from when it is made to when it ends.
struct CommsManagerRequest {
  std::unique_ptr<QxServerRequest> message;
  double timeout;                                                           ///< seconds
  const MessageClass* expected = nullptr;                                   ///< of the answer; null when nobody waits
  std::function<void(ResponseResult, QxServerResponse*)> finish = nullptr;  ///< called once
  std::shared_ptr<void> shield = nullptr;

  double elapsed = 0;                                          ///< since it was sent
  bool sent = false;
  std::optional<engine::OutsideWork> awaited = std::nullopt;  ///< since then, when there will be an answer
};

/// The requests that await their answer. Each ends in one way, and its callback is guarded from the others.
class InProgressRequests {
 public:
  /// Gives the request an id that no other one has.
  void Add(std::shared_ptr<CommsManagerRequest> request);

  /// False when no request has the response's id.
  bool Answer(QxServerResponse& response);
  /// Lets time pass for those that were sent, and fails what has waited for too long.
  void Tick(double seconds);
  void CancelAll();

  std::size_t Total() const { return requests_.size(); }
  /// By id. A copy, since callbacks may make new ones meanwhile.
  std::vector<std::shared_ptr<CommsManagerRequest>> All() const;

 private:
  std::map<std::uint16_t, std::shared_ptr<CommsManagerRequest>> requests_;
  std::uint16_t nextRequestId_ = 1;
};

}  // namespace corvane
