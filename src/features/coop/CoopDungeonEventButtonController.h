#pragma once

#include <string>
#include <vector>

#include "features/hud/EventButtonController.h"

namespace corvane {

/// The button of the current co-op dungeon, or else the next one.
class CoopDungeonEventButtonController final : public EventButtonController {
 public:
  static std::vector<std::string> EventKeys();

 private:
  Row GetDataRow() const override;
  std::string GetTimeSpanID() const override;
  Texts TextsOf(const Row& row) const override;
};

}  // namespace corvane
