#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

namespace corvane {

/// Base of icons that show more than their template says.
class HudIcon : public engine::Component {
 public:
  /// Where it stands among those of the same order: the lowest comes first, and equal ones stay as their rows have
  /// them.
  struct Rank {
    bool isLater = false;
    std::int32_t priority = 0;
    std::int32_t sortValue = 0;
    bool yieldsToOthers = false;
    std::string key = {};
    auto operator<=>(const Rank&) const = default;
  };

  /// The key is one of its row's; empty for a row without any.
  virtual void Init(const std::string& /*key*/) {}
  /// Every other second, also while it hides itself.
  virtual void Refresh() {}
  virtual Rank GetRank() const { return {}; }
};

}  // namespace corvane
