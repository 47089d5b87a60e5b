#include "features/hud/HudRows.h"

#include <algorithm>

namespace corvane {

std::deque<HudRow>& HudRows::Rows() {
  static std::deque<HudRow> rows;  // a deque, since pointers to rows must stay valid
  return rows;
}

void HudRows::Add(HudRow row) {
  const auto earlier = std::ranges::find(Rows(), row.icon, &HudRow::icon);
  if (earlier == Rows().end())
    Rows().push_back(std::move(row));
  else
    *earlier = std::move(row);
}

}  // namespace corvane
