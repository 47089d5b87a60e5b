#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Binding.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"

namespace corvane {

class ExploreRegionController;
class RiftUnlockController;
class StoryRegionController;

/// Lets the board look again at what there is.
struct RefreshBoardMessage : EventManagerEvent {};

/// The islands of the world map, with everything that stands on them.
class WorldMapBoard : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Null when there is none.
  ExploreRegionController* ExploreControllerForID(const QxGukey& regionID) const;
  std::vector<ExploreRegionController*> ControllersForRegionKey(std::string_view regionKey, bool allowSubstring) const;
  StoryRegionController* GetStoryRegionController(std::string_view storyKey) const;
};

}  // namespace corvane
