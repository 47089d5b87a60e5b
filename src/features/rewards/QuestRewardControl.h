#pragma once

#include <span>

#include "features/rewards/RewardItemVis.h"

namespace corvane {

struct QuestRewardItem;

/// A slot for a reward of a quest. A long press shows a tooltip, or the summary of a hero.
class QuestRewardControl : public RewardItemVis {
 public:
  void OnCreated() override;

  /// Shows experience, then an airship, then items, as long as there are slots.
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
  std::string itemName_;  // empty for experience
};

}  // namespace corvane
