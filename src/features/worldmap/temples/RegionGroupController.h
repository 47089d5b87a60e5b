#pragma once

#include <string>
#include <vector>

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class BaseRiftRegion;
class MultiRaidBillboard;

/// Base of places on the board that stand for several regions: one billboard follows all of their raids, and a node
/// that is to be played opens their screen.
class RegionGroupController : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 protected:
  /// Also of those that are closed now.
  virtual std::vector<std::string> RegionKeys() const = 0;
  virtual void OpenNode(const std::string& regionKey, const std::string& nodeKey) = 0;
  virtual void OpenRaids() = 0;
  /// Regions have come or gone.
  virtual void UpdateView() {}
  /// The player may enter.
  void SetUnlocked();

 private:
  std::vector<std::string> FestivalCurrencies() const;
  bool Has(const BaseRiftRegion* region) const;
  void Follow(std::shared_ptr<BaseRiftRegion> region);
  void Refresh();

  engine::Ref<MultiRaidBillboard> billBoard_;
  bool isRaided_ = false;  ///< or was
};

}  // namespace corvane
