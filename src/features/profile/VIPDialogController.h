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

/// The rewards of a VIP level or of a level in boss raids.
class VIPLevelScrollViewContentCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetLevel(const Table& levels, std::int32_t level, bool isReached, const std::string& prefix);

  /// Reads a list such as "2 mystical_scroll, 1 power_ring". Logs and skips malformed entries.
  static std::vector<std::shared_ptr<InventoryItem>> GenerateInventoryItemsFromString(const std::string& itemList);

 private:
  engine::Ref<engine::SceneObject> lockedIcon_, unlockedIcon_;
  engine::Ref<engine::Text> levelText_, vipPointsText_;
  std::vector<engine::Ref<engine::Text>> bonusesTexts_;
  engine::Ref<engine::SceneObject> rewardItemsGroup_;
  engine::Prototype<RewardItemPanel> rewardPrefab_;
};

/// "VIPDialog" and "CorvaneRaidVIPDialog": the player's progress on one of these ladders, with all rewards.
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
