#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/scene/Component.h"

namespace corvane {

/// Base class of icons whose content is not fixed by their template.
class HudIcon : public engine::Component {
 public:
  /// Position among icons with the same `HudRow::order`. The lowest comes first; equal icons keep the order of their
  /// rows.
  struct Rank {
    bool isLater = false;
    std::int32_t priority = 0;
    std::int32_t sortValue = 0;
    bool yieldsToOthers = false;
    std::string key = {};
    auto operator<=>(const Rank&) const = default;
  };

  /// Receives a key of the row, or an empty text if the row has no keys.
  virtual void Init(const std::string& /*key*/) {}
  /// Called every two seconds, even while the icon is hidden.
  virtual void Refresh() {}
  virtual Rank GetRank() const { return {}; }
};

}  // namespace corvane
