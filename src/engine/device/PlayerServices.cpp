/*
 * Owns the current player services; SetCurrent destroys the previous ones, so pointers from
 * Current must not be kept.
 */
#include "engine/device/PlayerServices.h"

#include <utility>

namespace engine {
namespace {

std::unique_ptr<PlayerServices> currentServices;

}  // namespace

PlayerServices* PlayerServices::Current() { return currentServices.get(); }
void PlayerServices::SetCurrent(std::unique_ptr<PlayerServices> services) { currentServices = std::move(services); }

}  // namespace engine
