#pragma once

#include "account/FeatureManager.h"
#include "engine/Binding.h"
#include "engine/Routine.h"
#include "engine/ui/Text.h"

namespace corvane {

/// Shows the number of free airships.
class AirshipCounter : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

 private:
  engine::Routine Follow();
  void UpdateDisplay();

  engine::Ref<engine::Text> labelText_;
  std::int32_t freeCount_ = 0, totalCount_ = 0;
  BusyContext busyContext_ = BusyContext::RiftExploreMission;
};

}  // namespace corvane
