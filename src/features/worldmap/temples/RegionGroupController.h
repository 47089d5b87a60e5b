#pragma once

#include <string>
#include <vector>

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class BaseRiftRegion;
class MultiRaidBillboard;

/// Base of places that represent several regions. One billboard shows all their raids, and notifications about their
/// nodes open their screen.
class RegionGroupController : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 protected:
  /// Can include closed regions.
  virtual std::vector<std::string> RegionKeys() const = 0;
  virtual void OpenNode(const std::string& regionKey, const std::string& nodeKey) = 0;
  virtual void OpenRaids() = 0;
  /// Called after the regions or the story have changed.
  virtual void UpdateView() {}
  /// Lets the player enter.
  void SetUnlocked();

 private:
  std::vector<std::string> FestivalCurrencies() const;
  bool Has(const BaseRiftRegion* region) const;
  void Follow(std::shared_ptr<BaseRiftRegion> region);
  void Refresh();

  engine::Ref<MultiRaidBillboard> billBoard_;
  bool isRaided_ = false;  ///< true after the first raid, even when it has ended
};

}  // namespace corvane
