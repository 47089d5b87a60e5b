#include "engine/device/PurchaseService.h"

namespace engine {
namespace {

std::unique_ptr<PurchaseService> current;

}  // namespace

PurchaseService* PurchaseService::Current() { return current.get(); }
void PurchaseService::SetCurrent(std::unique_ptr<PurchaseService> service) { current = std::move(service); }

}  // namespace engine
