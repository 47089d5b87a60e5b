#include "foundation/EventManager.h"

#include "foundation/Logger.h"

namespace corvane {
namespace {

using Listener = std::function<void(const EventManagerEvent&)>;

struct Listeners {
  std::vector<std::weak_ptr<Listener>> entries;  // the subscriptions own them
  int running = 0;
  bool gaps = false;

  void CloseGaps() {
    std::erase_if(entries, [](const auto& entry) { return entry.expired(); });
    gaps = false;
  }
};

// Every type has one name in the program, so its address will do.
struct HashByName {
  std::size_t operator()(std::type_index type) const { return std::hash<const void*>{}(type.name()); }
};

using Table = std::unordered_map<std::type_index, Listeners, HashByName>;

// Never destroyed: subscriptions may outlive every other static object.
Table& AllListeners() {
  static auto& table = *new Table;
  return table;
}

}  // namespace

void EventManagerEvent::ToJson(JsonObject&) const {}

Subscription EventManager::Add(std::type_index type, Listener listener) {
  Listeners& listeners = AllListeners()[type];
  // Classes that many subscribe to and nobody fires would grow for ever otherwise.
  if (!listeners.running && listeners.entries.size() == listeners.entries.capacity()) listeners.CloseGaps();
  auto shared = std::make_shared<Listener>(std::move(listener));
  listeners.entries.push_back(shared);
  return Subscription(std::move(shared));
}

void EventManager::Fire(const EventManagerEvent& event) {
  Table& table = AllListeners();
  const auto found = table.find(typeid(event));
  if (found == table.end()) return;

  Listeners& listeners = found->second;
  ++listeners.running;
  const std::size_t count = listeners.entries.size();  // who subscribes from here on hears later events only
  for (std::size_t i = 0; i < count; ++i) {
    if (const auto listener = listeners.entries[i].lock())
      Logger::Guard([&] { (*listener)(event); });
    else
      listeners.gaps = true;
  }
  if (--listeners.running == 0 && listeners.gaps) listeners.CloseGaps();
}

}  // namespace corvane
