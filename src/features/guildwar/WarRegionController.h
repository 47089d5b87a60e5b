#pragma once

#include "features/guildwar/Wars.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

/// The entrance to a war on the world map. Dark if there is no war; a tap then tells when the next one starts.
template <class War>
class WarRegionController : public RiftUnlockController {
 public:
  void OnStep() override;
  void OnClick() override;

 protected:
  /// Always unlocked, regardless of the player's progress in the story.
  void CheckUnlockState(bool isInit) override;

 private:
  static constexpr double checkFrequency = 5;  // seconds
  double nextCheck_ = 0;
};

class GuildWarRegionController final : public WarRegionController<FirstWar> {};
class GuildWar2RegionController final : public WarRegionController<SecondWar> {};

}  // namespace corvane
