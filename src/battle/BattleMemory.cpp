#include "battle/BattleMemory.h"

namespace corvane {

BattleMemory::~BattleMemory() {
  for (auto ending = endings_.rbegin(); ending != endings_.rend(); ++ending) ending->end(ending->it);
  constexpr std::size_t most = 64;  // enough for several long battles at the same time
  for (auto& block : blocks_)
    if (Spare().size() < most) Spare().push_back(std::move(block));
}

std::vector<std::unique_ptr<BattleMemory::Block>>& BattleMemory::Spare() {
  static std::vector<std::unique_ptr<Block>> spare;
  return spare;
}

void* BattleMemory::Room(std::size_t size, std::size_t alignment) {
  std::size_t start = (used_ + alignment - 1) / alignment * alignment;
  if (start + size > blockSize) {
    if (Spare().empty()) Spare().push_back(std::make_unique<Block>());
    blocks_.push_back(std::move(Spare().back()));
    Spare().pop_back();
    start = 0;
  }
  used_ = start + size;
  return blocks_.back()->bytes + start;
}

}  // namespace corvane
