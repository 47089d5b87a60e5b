#pragma once

#include <string>

#include "engine/Binding.h"

namespace engine {
class SceneObject;
class Text;
}  // namespace engine

namespace corvane {

class FestivalWidget;

/// The herald's island on the map, which leads to the leagues of guilds. Covered by mist until the player can join a
/// guild.
class TorvelController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;

 private:
  void RefreshShroud();

  engine::Ref<engine::Text> title_, lockedText_;
  engine::Ref<engine::SceneObject> shroud_;
  engine::Ref<FestivalWidget> widget_;
  std::string indicatorLocation_;
};

}  // namespace corvane
