#pragma once

#include <vector>

#include "engine/Driver.h"
#include "engine/device/Alarms.h"

namespace corvane {

/// Serves where there is no phone: what falls due while the program runs is written to the log.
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
