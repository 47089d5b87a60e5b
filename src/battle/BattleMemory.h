#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

namespace corvane {

/// Allocates the effects and other small objects of a battle. All are freed together, after the battle and everybody
/// who still reads it. "Removed" objects are only taken off their lists, so plain pointers stay valid. Memory is reused
/// by later battles. Main thread only.
class BattleMemory {
 public:
  BattleMemory() = default;
  BattleMemory(const BattleMemory&) = delete;
  BattleMemory& operator=(const BattleMemory&) = delete;
  ~BattleMemory();

  template <class T, class... Args>
  T& Make(Args&&... args) {
    static_assert(sizeof(T) <= blockSize && alignof(T) <= alignof(std::max_align_t));
    T* made = new (Room(sizeof(T), alignof(T))) T(std::forward<Args>(args)...);
    if constexpr (!std::is_trivially_destructible_v<T>)
      endings_.push_back({made, [](void* it) { static_cast<T*>(it)->~T(); }});
    return *made;
  }

 private:
  static constexpr std::size_t blockSize = 32 * 1024;
  struct Block {
    alignas(std::max_align_t) std::byte bytes[blockSize];
  };
  struct Ending {
    void* it;
    void (*end)(void*);
  };
  static std::vector<std::unique_ptr<Block>>& Spare();
  void* Room(std::size_t size, std::size_t alignment);

  std::vector<std::unique_ptr<Block>> blocks_;
  std::size_t used_ = blockSize;  // bytes used in the last block
  std::vector<Ending> endings_;
};

}  // namespace corvane
