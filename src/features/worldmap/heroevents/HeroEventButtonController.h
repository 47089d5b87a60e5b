#pragma once

#include <string>
#include <vector>

#include "features/hud/EventButtonController.h"

namespace corvane {

/// A hero event that runs, or the one to come.
class HeroEventButtonController final : public EventButtonController {
 public:
  /// The events to show now.
  static std::vector<std::string> EventKeys();
  /// No row when none is to come.
  static Row GetNextEventDataRow();

 private:
  Row GetDataRow() const override;
  Texts TextsOf(const Row& row) const override;
  void SetButtonImagery() override;
};

}  // namespace corvane
