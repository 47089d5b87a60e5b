#pragma once

#include <string>

#include "ui/ScreenDialogController.h"
#include "ui/ScrollViewContentController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A scroll that calls a rift.
class RiftSummonCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const std::string& scrollKey);

 private:
  engine::Ref<engine::Text> RiftScrollTitleText_, RiftScrollDetailText_, RiftScrollExploreTimeText_;
  engine::Ref<engine::Image> RiftScrollCurrencyIcon_;
};

/// "RiftSummon": the player spends one of these scrolls, and a rift drifts by. Who opens it says which there are.
class RiftSummonScreenDialogController : public ScreenDialogController, public ItemsOf<RiftSummonCell, std::string> {
 public:
  void Bind(engine::Binding& bind) override;
  /// How many more rifts the board can take.
  void SetFreeLocations(std::int32_t freeLocations) { freeLocations_ = freeLocations; }
  void SetRiftScrolls(std::vector<std::string> currencyKeys) { ShowItems(*scrollView_, std::move(currencyKeys)); }

 private:
  void Show(RiftSummonCell& cell, const std::string& scrollKey) override { cell.Show(scrollKey); }
  void Selected(const std::string& scrollKey) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  std::int32_t freeLocations_ = 0;
};

}  // namespace corvane
