#pragma once

#include "engine/Binding.h"

namespace engine {
class Button;
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

/// The player's arena tier, the progress to the next one, and the blades, which can be traded when there are enough.
/// Updates itself.
class ArenaTierPanel final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

 private:
  void Refresh();
  void refreshRank();
  void refreshBladesAndTokens();
  static void AskToTurnIn();
  static void TurnInBlades();

  engine::Ref<engine::Image> rankImage_;
  engine::Ref<engine::Text> rankNameText_, trophyText_, nextRankText_, bladesText_;
  engine::Ref<engine::Slider> rankProgress_, bladesProgress_;
  engine::Ref<engine::SceneObject> bladesContainer_;
  engine::Ref<engine::Button> turnInButton_;
};

}  // namespace corvane
