/*
 * Hands out one shared do-nothing object per class, created on first use.
 */
#include "battle/show/Show.h"

namespace corvane {

Show& Show::Silent() {
  static Show silent;
  return silent;
}

ShowGroup& ShowGroup::Silent() {
  static ShowGroup silent;
  return silent;
}

Stagehand& Stagehand::Nobody() {
  static Stagehand nobody;
  return nobody;
}

// The empty owner makes a non-null pointer that never deletes the static group.
std::shared_ptr<ShowGroup> Stagehand::NewGroup() { return {std::shared_ptr<void>(), &ShowGroup::Silent()}; }

}  // namespace corvane
