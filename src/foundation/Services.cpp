#include "foundation/Services.h"

#include "foundation/Logger.h"

namespace corvane {
namespace {

struct Entry {
  void** slot;
  std::shared_ptr<IService> service;
};

// Never destroyed, because services may be requested while the process ends.
std::vector<Entry>& Entries() {
  static auto& entries = *new std::vector<Entry>;
  return entries;
}

auto FindEntry(void** slot) { return std::ranges::find(Entries(), slot, &Entry::slot); }

}  // namespace

void Services::Put(void*& slot, void* face, std::shared_ptr<IService> service) {
  if (!service) throw ArgumentError("A service to register must not be null");
  if (const auto entry = FindEntry(&slot); entry != Entries().end())
    entry->service.swap(service);  // register the new service before the old one is destroyed
  else
    Entries().push_back({&slot, std::move(service)});
  slot = face;
}

void Services::Remove(void*& slot) {
  const auto entry = FindEntry(&slot);
  if (entry == Entries().end()) return;
  const auto service = entry->service;
  Logger::Guard([&] { service->OnDestroy(); });
  slot = nullptr;
  std::erase_if(Entries(), [&](const Entry& e) { return e.slot == &slot; });
}

void Services::OnLogOut() {
  // Iterates over a copy, because services may register or remove others.
  for (const Entry& entry : std::vector(Entries())) Logger::Guard([&] { entry.service->OnLogout(); });
}

void Services::DeleteAll() {
  for (const Entry& entry : std::vector(Entries())) Remove(*entry.slot);
}

}  // namespace corvane
