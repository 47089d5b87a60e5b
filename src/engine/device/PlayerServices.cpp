#include "engine/device/PlayerServices.h"

#include <utility>

namespace engine {
namespace {

std::unique_ptr<PlayerServices> current;

}  // namespace

PlayerServices* PlayerServices::Current() { return current.get(); }
void PlayerServices::SetCurrent(std::unique_ptr<PlayerServices> services) { current = std::move(services); }

}  // namespace engine
