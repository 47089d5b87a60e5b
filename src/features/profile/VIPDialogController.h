#pragma once

#include <string>
#include <vector>

#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class InventoryItem;
class RewardItemPanel;
class Table;

/// What a level of patrons, or of those whom the raven knows, gives.
class VIPLevelScrollViewContentCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetLevel(const Table& levels, std::int32_t level, bool isReached, const std::string& prefix);

  /// Of a list such as "2 mystical_scroll, 1 power_ring". What is malformed is reported and left out.
  static std::vector<std::shared_ptr<InventoryItem>> GenerateInventoryItemsFromString(const std::string& itemList);

 private:
  engine::Ref<engine::SceneObject> lockedIcon_, unlockedIcon_;
  engine::Ref<engine::Text> levelText_, vipPointsText_;
  std::vector<engine::Ref<engine::Text>> bonusesTexts_;
  engine::Ref<engine::SceneObject> rewardItemsGroup_;
  engine::Prototype<RewardItemPanel> rewardPrefab_;
};

/// "VIPDialog" and "CorvaneRaidVIPDialog": how far the player has come on that ladder, and what waits there.
class VIPDialogController final : public ScreenDialogController, public CellsOf<VIPLevelScrollViewContentCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(VIPLevelScrollViewContentCell& cell, int index) override;
  const Table& Levels() const;
  std::string Prefix() const { return isCorvaneRaid_ ? "corvane_raid_vip_" : "vip_"; }

  engine::Ref<engine::Text> vipLevelText_, vipExpText_;
  engine::Ref<engine::Slider> vipProgressSlider_;
  engine::Ref<ScrollViewContentController> levels_;
  bool isCorvaneRaid_ = false;
  std::int32_t vipLevel_ = 0;
};

}  // namespace corvane
