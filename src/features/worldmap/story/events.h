#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

class StoryRegion;

/// Fired when a new region of the story opens.
struct StoryUnlockedMessage : EventManagerEvent {
  explicit StoryUnlockedMessage(std::shared_ptr<StoryRegion> storyRegion) : storyRegion(std::move(storyRegion)) {}
  std::shared_ptr<StoryRegion> storyRegion;
};
/// Fired when the player has chosen another difficulty.
struct SetStoryDifficultyMessage : EventManagerEvent {
  SetStoryDifficultyMessage(std::string storyKey, std::string difficulty)
      : storyKey(std::move(storyKey)), difficulty(std::move(difficulty)) {}
  std::string storyKey, difficulty;
};

// --- received by the map's screen ---
struct ShowStoryRegionViewMessage : EventManagerEvent {
  explicit ShowStoryRegionViewMessage(std::string storyKey) : storyKey(std::move(storyKey)) {}
  std::string storyKey;
};
struct HideStoryRegionViewMessage : EventManagerEvent {};
/// Shows the region and opens the launch screen of the node.
struct ShowAndPlayStoryMessage : EventManagerEvent {
  ShowAndPlayStoryMessage(std::string regionKey, std::string nodeKey)
      : regionKey(std::move(regionKey)), nodeKey(std::move(nodeKey)) {}
  std::string regionKey, nodeKey;
};

}  // namespace corvane
