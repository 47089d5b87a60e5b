#pragma once

#include <cstdint>

#include "engine/Binding.h"
#include "ui/screens/PlaceScreenController.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class KeptBoard;

/// Closes a screen for guild members if the player is no longer in a guild.
void CloseWithoutGuild(ScreenController& screen);

/// A guild's progress to the next level.
struct GuildProgress {
  explicit GuildProgress(std::int32_t xp);
  float fraction;
  /// `reached` and `wanted` are experience since the start of the level. They are equal at the maximum level.
  std::int32_t level, reached, wanted;
};

/// "GuildMain": the guild's hall, which leads to its other screens.
class GuildMainScreenController : public PlaceScreenController {
 public:
  static KeptBoard& Kept();

  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
};

/// Name, level and progress of the player's guild.
class GuildInfoPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;

 private:
  void Refresh();

  engine::Ref<engine::Slider> guildXpSlider_;
  engine::Ref<engine::Text> guildNameText_, guildLevelText_, guildXPText_;
  engine::Ref<engine::Image> emblemImage_;
};

}  // namespace corvane
