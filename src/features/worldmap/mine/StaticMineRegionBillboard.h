#pragma once

#include "features/worldmap/board/RiftRegionBillboard.h"

namespace corvane {

/// Shows the time until the next yield and whether there is something to collect.
class StaticMineRegionBillboard final : public RiftRegionBillboard {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  void SyncBillboard() override;
  void UpdateFestivalIndicators() override {}

 private:
  void Show(bool status, bool collect, bool toolTip);

  engine::Ref<engine::SceneObject> mineStatusContainer_, collectToolTip_;
  engine::Ref<engine::Text> mineStatusText_;
};

}  // namespace corvane
