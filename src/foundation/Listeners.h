#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "foundation/EventManager.h"
#include "foundation/Logger.h"

namespace corvane {

/// Who subscribed to one kind of message: called in the order of subscription, each guarded from the others' errors.
/// A listener added while they are called hears later messages only.
template <class Message, Logger::ReportingMethod Errors = Logger::LocalAndRemote>
class Listeners {
 public:
  using Listener = std::function<void(const Message&)>;

  /// `where` is whose listener it is: its errors are reported from there.
  Subscription Add(Listener listener, Logger::Where where = Logger::Where::current()) {
    // Kinds that many subscribe to and nobody sends would grow for ever otherwise.
    if (!running_ && entries_.size() == entries_.capacity()) CloseGaps();
    auto shared = std::make_shared<Entry>(Entry{std::move(listener), where});
    entries_.push_back(shared);
    return Subscription(std::move(shared));
  }

  /// False when nobody listened.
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

  std::vector<std::weak_ptr<Entry>> entries_;  // the subscriptions own them
  int running_ = 0;
  bool gaps_ = false;
};

}  // namespace corvane
