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

/// Marks the home of a guild on the board of a war.
class GuildWarGuildObject final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Shows the guild with this slot's number, or hides if there is none. Returns true for the player's guild.
  bool SetGuild(const AnyWar& war);
  std::int32_t Slot() const { return slot_; }  ///< the guild's number in the war, from 1

 private:
  std::int32_t slot_ = 1;
  engine::Ref<GuildInfoVis> guildInfoVis_;
  engine::Ref<engine::SceneObject> vfx_;  // shown for the player's guild
};

/// The line between two territories of a board, in the colours of their holders. Arrows run from a guild's territory
/// towards a possible target.
class GuildWarLineScript final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void Connect(engine::Vec2 from, engine::Vec2 to);
  /// `defaultColor` is the colour of territories that nobody holds.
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
  engine::Ref<engine::SceneObject> impact_;  // shown where two guilds meet
};

/// Rises from the home of a guild and flies to the node that the guild has taken.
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
