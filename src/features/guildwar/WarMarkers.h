#pragma once

#include <string>

#include "engine/Binding.h"
#include "engine/ui/Tween.h"

namespace engine {
class Image;
}

namespace corvane {

class AnyWar;
class GuildInfoVis;

/// Marks the home of one guild on the board of a war.
class GuildWarGuildObject final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// The guild in its place of the war; hidden when there is none. True when it is the player's own.
  bool SetGuild(const AnyWar& war);
  std::int32_t Slot() const { return slot_; }  ///< the guild's number in the war, from 1

 private:
  std::int32_t slot_ = 1;
  engine::Ref<GuildInfoVis> guildInfoVis_;
  engine::Ref<engine::SceneObject> vfx_;  // around the player's own
};

/// The way between two territories of a board, in the colours of who holds its ends. Arrows run from what a guild holds
/// towards what it could take.
class GuildWarLineScript final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Connect(engine::Vec2 from, engine::Vec2 to);
  /// Nobody's colour is the third.
  void SetColors(engine::Color color1, engine::Color color2, engine::Color defaultColor);

 private:
  static constexpr float lineAlpha = 0.8f;
  struct End {
    engine::Ref<engine::Image> half, arrow;
    engine::Tween running;
    engine::Color color{0, 0, 0, 0};
    void Run(float way);
  };
  End left_, right_;
  engine::Ref<engine::SceneObject> impact_;  // where two guilds meet
};

/// Rises from the home of a guild and flies to what the guild has just taken.
class GuildWarBoardAirship final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnDisabled() override { Object().Destroy(); }
  void Init(engine::Color color);
  void SpawnAnimationAndMoveTo(engine::Vec2 position);

 private:
  void MoveTo(engine::Vec2 position);
  engine::Ref<engine::Image> airshipSprite_;
};

}  // namespace corvane
