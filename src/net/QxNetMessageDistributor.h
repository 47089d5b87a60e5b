#pragma once

#include <cstdint>
#include <unordered_map>

#include "foundation/Listeners.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// Hands what the server sends unasked to whoever listens for its type.
class QxNetMessageDistributor {
 public:
  Subscription AddMessageListener(std::uint16_t typeId, Listeners<QxNetMessageBase>::Listener listener,
                                  Logger::Where where) {
    return listeners_[typeId].Add(std::move(listener), where);
  }

  /// False when nobody listens for it.
  bool Distribute(const QxNetMessageBase& message);
  static void ReportUnheard(const QxNetMessageBase& message);

 private:
  std::unordered_map<std::uint16_t, Listeners<QxNetMessageBase>> listeners_;
};

}  // namespace corvane
