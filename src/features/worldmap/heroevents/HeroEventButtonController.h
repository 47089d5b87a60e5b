#pragma once

#include <string>
#include <vector>

#include "features/hud/EventButtonController.h"

namespace corvane {

/// The button of a current or future hero event.
class HeroEventButtonController final : public EventButtonController {
 public:
  /// Returns the events that are currently shown.
  static std::vector<std::string> EventKeys();
  /// Returns an empty row if there is no future event.
  static Row GetNextEventDataRow();

 private:
  Row GetDataRow() const override;
  Texts TextsOf(const Row& row) const override;
  void SetButtonImagery() override;
};

}  // namespace corvane
