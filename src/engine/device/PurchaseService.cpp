/*
 * Owns the current purchase service; SetCurrent destroys the previous one, so pointers from
 * Current must not be kept.
 */
#include "engine/device/PurchaseService.h"

namespace engine {
namespace {

std::unique_ptr<PurchaseService> currentPurchases;

}  // namespace

PurchaseService* PurchaseService::Current() { return currentPurchases.get(); }
void PurchaseService::SetCurrent(std::unique_ptr<PurchaseService> service) { currentPurchases = std::move(service); }

}  // namespace engine
