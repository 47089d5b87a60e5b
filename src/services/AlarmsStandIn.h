#pragma once

#include <vector>

#include "engine/Driver.h"
#include "engine/device/Alarms.h"

namespace corvane {

/// Replaces a phone's notifications: writes them to the log while the program runs.
class AlarmsStandIn final : public engine::Alarms {
 public:
  AlarmsStandIn();
  void Schedule(Alarm alarm) override { waiting_.push_back(std::move(alarm)); }
  void CancelAll() override { waiting_.clear(); }
  const std::vector<Alarm>& Waiting() const { return waiting_; }

 private:
  std::vector<Alarm> waiting_;
  engine::StepHold step_;
};

}  // namespace corvane
