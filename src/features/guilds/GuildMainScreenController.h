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

/// For screens that make no sense without a guild: leaves the screen when the player has none any more.
void CloseWithoutGuild(ScreenController& screen);

/// How far a guild is on its way to the next level.
struct GuildProgress {
  explicit GuildProgress(std::int32_t xp);
  float fraction;
  std::int32_t level, reached, wanted;  ///< experience since the level began; at the highest both are the same
};

/// "GuildMain": the guild's hall, from where its members go on.
class GuildMainScreenController : public PlaceScreenController {
 public:
  static KeptBoard& Kept();

  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
};

/// Name and progress of the player's own guild.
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
