#pragma once

#include <deque>
#include <vector>

#include "engine/Prototype.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace corvane {

/// Spare cells of all lists, so that a screen opened again need not build its cells again. They keep what they showed
/// last until a list fills them.
class ScrollViewContentCellCache {
 public:
  using Cells = engine::Prototype<ScrollViewContentCell>;

  /// A spare cell of that kind, or else a new one; the second tells which.
  std::pair<ScrollViewContentCell&, bool> GetCell(const Cells& kind, engine::SceneObject& parent);
  void ReturnCell(const Cells& kind, ScrollViewContentCell& cell);
  /// Makes new ones until there are so many spare ones, but no more than `atMost`.
  void PrecacheCells(const Cells& kind, int count, int atMost);
  int CountSpareCells(const Cells& kind);
  void ClearCache();

 private:
  struct Queue {
    Cells kind;
    std::deque<engine::Ref<ScrollViewContentCell>> cells;
  };
  Queue& QueueOf(const Cells& kind);
  engine::SceneObject& Parent();

  std::vector<Queue> queues_;
  engine::Ref<engine::SceneObject> parent_;  // inactive, so that nothing beneath it is stepped or drawn
};

}  // namespace corvane
