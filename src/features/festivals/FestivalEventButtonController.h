#pragma once

#include "features/hud/EventButtonController.h"

namespace corvane {

/// The button of a current or upcoming festival on the main screens. Its ID is the festival's name.
class FestivalEventButtonController final : public EventButtonController {
 private:
  Row GetDataRow() const override;
  std::string GetTimeSpanID() const override;
  Texts TextsOf(const Row& row) const override;
};

}  // namespace corvane
