/*
 * Keeps unused list cells for reuse, in one queue for each kind. Spare cells hang under an
 * inactive object, which hides them; GetCell moves the oldest one to its new list or copies the
 * prototype if none is left. If the parent object is gone, so are its cells, and the queues are
 * emptied.
 */
#include "ui/lists/ScrollViewContentCellCache.h"

namespace corvane {

engine::SceneObject& ScrollViewContentCellCache::Parent() {
  if (!parent_) {
    engine::SceneObject& parent = engine::SceneObject::Create("ScrollViewContentCellCache");
    parent.SetActive(false);
    parent.Survive();
    parent_ = &parent;
  }
  return *parent_;
}

ScrollViewContentCellCache::Queue& ScrollViewContentCellCache::QueueOf(const Cells& kind) {
  if (!parent_) queues_.clear();  // its cells were destroyed with it
  const auto known = std::find_if(queues_.begin(), queues_.end(), [&](const Queue& q) { return q.kind == kind; });
  return known != queues_.end() ? *known : queues_.emplace_back(Queue{kind, {}});
}

std::pair<ScrollViewContentCell&, bool> ScrollViewContentCellCache::GetCell(const Cells& kind,
                                                                            engine::SceneObject& parent) {
  auto& cells = QueueOf(kind).cells;
  // The flag is true for a new copy and false for a reused cell, which still has its old contents.
  if (cells.empty()) return {kind.Copy(&parent), true};
  ScrollViewContentCell& cell = *cells.front();
  cells.pop_front();
  cell.Object().SetParent(&parent);
  return {cell, false};
}

void ScrollViewContentCellCache::ReturnCell(const Cells& kind, ScrollViewContentCell& cell) {
  // Otherwise the former list would still hear taps after the cell has moved to another.
  cell.OnCellSelected.Clear();
  cell.Object().SetParent(&Parent());
  QueueOf(kind).cells.emplace_back(&cell);
}

void ScrollViewContentCellCache::PrecacheCells(const Cells& kind, int count, int atMost) {
  // `atMost` limits the copies made in one call: 10 wanted, 4 spare and a limit of 3 make 3.
  for (int missing = std::min(count - CountSpareCells(kind), atMost); missing > 0; --missing)
    ReturnCell(kind, kind.Copy(&Parent()));
}

int ScrollViewContentCellCache::CountSpareCells(const Cells& kind) {
  return static_cast<int>(QueueOf(kind).cells.size());
}

void ScrollViewContentCellCache::ClearCache() {
  // Destroys only spare cells; those in use have other parents.
  if (parent_) parent_->Destroy();
  queues_.clear();
}

}  // namespace corvane
