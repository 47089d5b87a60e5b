#include "foundation/EventManager.h"

#include "foundation/Listeners.h"

namespace corvane {
namespace {

// Each type has only one name in the program, so comparing addresses is enough.
struct HashByName {
  std::size_t operator()(std::type_index type) const { return std::hash<const void*>{}(type.name()); }
};

using Table = std::unordered_map<std::type_index, Listeners<EventManagerEvent, Logger::LocalOnly>, HashByName>;

// Never destroyed, because subscriptions may outlive all other static objects.
Table& AllListeners() {
  static auto& table = *new Table;
  return table;
}

}  // namespace

void EventManagerEvent::ToJson(JsonObject&) const {}

Subscription EventManager::Add(std::type_index type, Listener listener, std::source_location where) {
  return AllListeners()[type].Add(std::move(listener), where);
}

void EventManager::Fire(const EventManagerEvent& event) {
  Table& table = AllListeners();
  if (const auto found = table.find(typeid(event)); found != table.end()) found->second.Call(event);
}

}  // namespace corvane
