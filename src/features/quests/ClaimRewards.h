#pragma once

#include <memory>

namespace corvane {

enum class ItemRewardDialogStyle : std::int32_t;
struct QuestInstance;

/// Claims the rewards of a quest and shows them, if there are any.
void ClaimAndShowRewards(const std::shared_ptr<QuestInstance>& quest, ItemRewardDialogStyle style);

}  // namespace corvane
