#pragma once

#include <span>

#include "features/rewards/RewardItemVis.h"

namespace corvane {

struct QuestRewardItem;

/// One of the places where a quest shows its rewards. A finger that rests on it is told more; heroes open their
/// summary.
class QuestRewardControl : public RewardItemVis {
 public:
  void OnCreated() override;

  /// Experience first, then an airship, then the items, as far as there are places.
  static void ConfigureQuestRewardControlsForRewards(std::span<const engine::Ref<QuestRewardControl>> places,
                                                     std::span<const QuestRewardItem> items, std::int32_t accountXp,
                                                     bool airship);
  void ConfigureForAccountXp(std::int32_t amount);
  void ConfigureForAirship();
  void SetQuestRewardItem(const QuestRewardItem& item);
  void HideQuestRewards();

 private:
  void ShowSprite(const std::string& sprite);
  void OnLongPress() const;
  std::string itemName_;  // none for experience
};

}  // namespace corvane
