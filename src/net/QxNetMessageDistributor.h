#pragma once

#include <cstdint>
#include <unordered_map>

#include "foundation/Listeners.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// Passes messages that the server sends without a request to their listeners.
class QxNetMessageDistributor {
 public:
  Subscription AddMessageListener(std::uint16_t typeId, Listeners<QxNetMessageBase>::Listener listener,
                                  Logger::Where where) {
    return listeners_[typeId].Add(std::move(listener), where);
  }

  /// Returns false if the message has no listeners.
  bool Distribute(const QxNetMessageBase& message);
  static void ReportUnheard(const QxNetMessageBase& message);

 private:
  std::unordered_map<std::uint16_t, Listeners<QxNetMessageBase>> listeners_;
};

}  // namespace corvane
