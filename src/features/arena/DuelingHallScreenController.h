#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/account.h"
#include "protocol/pvp.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class CharacterPortraitContainer;
class PlayerInfoPanel;

/// A player who can be challenged.
struct DuelingHallPlayer {
  QxPVP_FullTeam team;
  QxAccount_PlayerSummary player;
  bool isFeatured = false;
};

class DuelingHallContentCell final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setPlayer(const DuelingHallPlayer& its);

 private:
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<engine::Text> trophyCountText_;
  std::vector<engine::Ref<CharacterPortraitContainer>> heroes_;
  engine::Ref<engine::Button> fightButton_;
  engine::Ref<engine::SceneObject> featuredBg_;
  std::string playerID_;
};

/// "DuelingHall": the player's defenders, and the friends and guild members who can be challenged.
class DuelingHallScreenController final : public ScreenController,
                                          public ItemsOf<DuelingHallContentCell, DuelingHallPlayer> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ScreenDidAppear() override;

 private:
  using Heroes = std::vector<std::shared_ptr<Character>>;
  void LoadDefense();
  void ShowDefense(Heroes heroes);
  engine::Routine LoadPlayers();
  void Show(DuelingHallContentCell& cell, const DuelingHallPlayer& player) override { cell.setPlayer(player); }

  engine::Ref<engine::Button> setDefenseButton_, joinGuildButton_;
  engine::Ref<engine::SceneObject> joinGuildRoot_, heroContainer_, waitingSpinner_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Text> noDefenseText_;
  std::vector<engine::Ref<CharacterPortraitContainer>> heroPortraits_;

  Heroes defense_;
  engine::RoutineHandle loading_;  // only one at a time, to avoid duplicate players
};

}  // namespace corvane
