#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "foundation/EventManager.h"
#include "foundation/Services.h"

namespace corvane {

class StoryRegion;

/// The player got further in the story.
struct UpdateStoryProgressMessage : EventManagerEvent {
  UpdateStoryProgressMessage() = default;
  explicit UpdateStoryProgressMessage(std::shared_ptr<StoryRegion> storyRegion, bool isNew = false,
                                      std::string completedDifficulty = {})
      : storyRegion(std::move(storyRegion)), isNew(isNew), completedDifficulty(std::move(completedDifficulty)) {}
  std::shared_ptr<StoryRegion> storyRegion;
  bool isNew = false;               ///< the region has just opened
  std::string completedDifficulty;  ///< the one just completed, if any
};

/// How far the player is in the story, which opens much of the game. The world map registers itself in `Services` under
/// this class.
class StoryProgress : public IService {
 public:
  virtual bool HasStoryNodeUnlocked(std::string_view regionKey, std::int32_t nodeIndex) const = 0;

  /// False as long as there is no world map.
  static bool Reached(std::string_view regionKey, std::int32_t nodeIndex);
  /// The tunables name the region and the node: `OpenedBy("main_hud_keys_unlock")`.
  static bool OpenedBy(const std::string& tunables);
};

}  // namespace corvane
