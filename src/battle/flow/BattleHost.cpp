#include "battle/flow/BattleHost.h"

namespace corvane {

namespace {
std::shared_ptr<BattleHost> current = std::make_shared<BattleHost>();
}

BattleHost& BattleHost::Current() { return *current; }

void BattleHost::SetCurrent(std::shared_ptr<BattleHost> host) {
  current = host ? std::move(host) : std::make_shared<BattleHost>();
}

}  // namespace corvane
