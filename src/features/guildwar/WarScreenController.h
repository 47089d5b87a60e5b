#pragma once

#include <string>
#include <vector>

#include "features/guildwar/Wars.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Text;
}

namespace corvane {

class GuildInfoVis;
class GuildWar2AirshipManagerContentCell;
class GuildWarToastScrollViewController;

/// A guild's banners in a war.
class GuildWarLeaderboardContentCell final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void configure(const QxGukey& guildID, std::int32_t bannerCount, const std::string& frameName);

 private:
  engine::Ref<GuildInfoVis> guildInfo_;
  engine::Ref<engine::Text> bannerCountText_;
  std::int32_t lastBannerCount_ = -1;
  QxGukey lastGuildID_;
};

/// The screen of a war: shows the phase and the ranking of the guilds above the board. Asks the server for the war if
/// there was no message for some time. Closes during maintenance, if the server does not answer, or if the player has
/// left the guild.
template <class War>
class WarScreenController : public ScreenController {
 public:
  static constexpr double STATUS_HEARTBEAT_DELAY = 60;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
  void OnStep() override;

 private:
  void ShowEnd();
  void RefreshToasts();
  void CheckConnection();
  void Leave(const char* title, const char* message);
  void RefreshTimers();
  void RefreshLeaderboard();

  engine::Ref<engine::Text> prepPhaseText_, endTimerText_, doubleBannersText_;
  engine::Ref<engine::SceneObject> boostsParent_, ReplaysButton_;
  engine::Ref<GuildWarToastScrollViewController> toastScrollView_;
  std::vector<engine::Ref<GuildWarLeaderboardContentCell>> leaderboardCells_;
  bool isChecking_ = false, isLeaving_ = false, hasShownEnd_ = false, wasFought_ = false;
  double nextRefresh_ = 0;
};

class GuildWarScreenController final : public WarScreenController<FirstWar> {
 public:
  void OnCreated() override;
};

/// A tap on one of the player's airships shows its team. A second tap hides it.
class GuildWar2ScreenController final : public WarScreenController<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  engine::Ref<GuildWar2AirshipManagerContentCell> deployingAirshipPanel_;
};

}  // namespace corvane
