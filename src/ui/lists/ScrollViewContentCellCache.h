#pragma once

#include <deque>
#include <vector>

#include "engine/Prototype.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace corvane {

/// Unused cells of all lists, so that reopened screens need not create them again. They keep their old content until a
/// list fills them.
class ScrollViewContentCellCache {
 public:
  using Cells = engine::Prototype<ScrollViewContentCell>;

  /// Returns an unused cell or creates one. The second value is true for new cells.
  std::pair<ScrollViewContentCell&, bool> GetCell(const Cells& kind, engine::SceneObject& parent);
  void ReturnCell(const Cells& kind, ScrollViewContentCell& cell);
  /// Creates unused cells until there are `count`, at most `atMost` per call.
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
  engine::Ref<engine::SceneObject> parent_;  // inactive, so its children are neither stepped nor drawn
};

}  // namespace corvane
