#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/EventManager.h"
#include "foundation/Logger.h"

namespace corvane {

/// Calls the listeners of one message type in the order of subscription. An error in one does not stop the others.
/// Listeners added during a call receive only later messages.
template <class Message, Logger::ReportingMethod Errors = Logger::LocalAndRemote>
class Listeners {
 public:
  using Listener = std::function<void(const Message&)>;

  /// Errors of the listener are reported with `where`.
  Subscription Add(Listener listener, Logger::Where where = Logger::Where::current()) {
    // Without this, types that are never sent would collect expired listeners.
    if (!running_ && entries_.size() == entries_.capacity()) CloseGaps();
    auto shared = std::make_shared<Entry>(Entry{std::move(listener), where});
    entries_.push_back(shared);
    return Subscription(std::move(shared));
  }

  /// Returns false if there are no listeners.
  bool Call(const Message& message) {
    ++running_;
    bool heard = false;
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
      if (const auto entry = entries_[i].lock()) {
        heard = true;
        Logger::Guard([&] { entry->listener(message); }, Errors, entry->where);
      } else {
        gaps_ = true;
      }
    }
    if (--running_ == 0 && gaps_) CloseGaps();
    return heard;
  }

 private:
  struct Entry {
    Listener listener;
    Logger::Where where;
  };

  void CloseGaps() {
    std::erase_if(entries_, [](const auto& entry) { return entry.expired(); });
    gaps_ = false;
  }

  std::vector<std::weak_ptr<Entry>> entries_;  // owned by the subscriptions
  int running_ = 0;
  bool gaps_ = false;
};

}  // namespace corvane
