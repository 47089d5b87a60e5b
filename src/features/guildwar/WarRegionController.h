#pragma once

#include "features/guildwar/Wars.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

/// The place on the map that leads into a war. It lies bright while there is one, and tells of the next otherwise.
template <class War>
class WarRegionController : public RiftUnlockController {
 public:
  void OnStep() override;
  void OnClick() override;

 protected:
  /// Every guild may fight, whatever its members have seen of the story.
  void CheckUnlockState(bool isInit) override;

 private:
  static constexpr double checkFrequency = 5;  // seconds
  double nextCheck_ = 0;
};

class GuildWarRegionController final : public WarRegionController<FirstWar> {};
class GuildWar2RegionController final : public WarRegionController<SecondWar> {};

}  // namespace corvane
