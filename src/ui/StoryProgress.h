#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

class StoryRegion;

/// Fired when the player has made progress in the story.
struct UpdateStoryProgressMessage : EventManagerEvent {
  UpdateStoryProgressMessage() = default;
  explicit UpdateStoryProgressMessage(std::shared_ptr<StoryRegion> storyRegion, bool isNew = false,
                                      std::string completedDifficulty = {}, std::int32_t reachedNode = 0)
      : storyRegion(std::move(storyRegion)),
        isNew(isNew),
        completedDifficulty(std::move(completedDifficulty)),
        reachedNode(reachedNode) {}
  std::shared_ptr<StoryRegion> storyRegion;
  bool isNew = false;               ///< true if the region was just unlocked
  std::string completedDifficulty;  ///< difficulty that was just completed, or empty
  std::int32_t reachedNode = 0;     ///< the region may have advanced further when the map shows the notification
};

/// The player's progress in the story, which unlocks many features. The world map registers itself in `Services` under
/// this class.
class StoryProgress : public IService {
 public:
  virtual bool HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const = 0;

  /// Returns false if there is no world map.
  static bool Reached(std::string_view regionKey, std::int32_t nodeIndex);
  /// Uses the region and node in these settings: `OpenedBy("main_hud_keys_unlock")`.
  static bool OpenedBy(const std::string& tunables);
};

}  // namespace corvane
