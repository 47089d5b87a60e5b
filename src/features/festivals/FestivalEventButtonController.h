#pragma once

#include "features/hud/EventButtonController.h"

namespace corvane {

/// A festival that runs or is announced, at the edge of the main screens. Its ID is the festival's name.
class FestivalEventButtonController final : public EventButtonController {
 private:
  Row GetDataRow() const override;
  std::string GetTimeSpanID() const override;
  Texts TextsOf(const Row& row) const override;
};

}  // namespace corvane
