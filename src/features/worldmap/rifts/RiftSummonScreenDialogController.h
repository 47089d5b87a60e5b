#pragma once

#include <string>
#include <vector>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// A scroll that summons a rift.
class RiftSummonCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const std::string& scrollKey);

 private:
  engine::Ref<engine::Text> RiftScrollTitleText_, RiftScrollDetailText_, RiftScrollExploreTimeText_;
  engine::Ref<engine::Image> RiftScrollCurrencyIcon_;
};

/// "RiftSummon": the player uses a scroll to summon a rift.
class RiftSummonScreenDialogController : public ScreenDialogController, public ItemsOf<RiftSummonCell, std::string> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// Returns the player's scrolls. They are currencies with the names of the regions that they summon.
  static std::vector<std::string> OrderedRiftScrolls();

 private:
  void Show(RiftSummonCell& cell, const std::string& scrollKey) override { cell.Show(scrollKey); }
  void Selected(const std::string& scrollKey) override;
  /// Closes the dialog after the last scroll, unless it still has to show the answer.
  void ShowScrolls();

  engine::Ref<ScrollViewContentController> scrollView_;
  std::int32_t freeLocations_ = 0;
  bool isSummoning_ = false;
};

}  // namespace corvane
