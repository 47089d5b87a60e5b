#pragma once

#include <vector>

namespace corvane {

class BattleEntity;

/// A temporary list that reuses its memory, so that hits need no allocations. Main thread only.
template <class T>
class MomentaryList : public std::vector<T*> {
 public:
  MomentaryList() {
    if (spare.empty()) return;
    this->swap(spare.back());
    spare.pop_back();
  }
  MomentaryList(const MomentaryList&) = delete;
  MomentaryList& operator=(const MomentaryList&) = delete;
  ~MomentaryList() {
    this->clear();
    spare.push_back(std::move(*this));
  }

 private:
  static inline std::vector<std::vector<T*>> spare;
};

using UnitList = MomentaryList<BattleEntity>;

}  // namespace corvane
