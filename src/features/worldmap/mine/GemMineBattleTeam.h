#pragma once

#include <vector>

#include "engine/Binding.h"

namespace engine {
class Image;
}

namespace corvane {

class MineNode;

/// The pictures of the mine's defenders.
class GemMineBattleTeam : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void UpdateTeam(const MineNode& defendedNode);

 private:
  std::vector<engine::Ref<engine::Image>> gemMineDefenderHeroImages_;
};

}  // namespace corvane
