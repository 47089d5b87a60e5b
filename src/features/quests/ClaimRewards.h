#pragma once

#include <memory>

namespace corvane {

enum class ItemRewardDialogStyle : std::int32_t;
struct QuestInstance;

/// Has the server give them, and shows what came, if anything did.
void ClaimAndShowRewards(const std::shared_ptr<QuestInstance>& quest, ItemRewardDialogStyle style);

}  // namespace corvane
