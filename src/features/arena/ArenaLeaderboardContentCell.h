#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

/// A hero of somebody's last team in the arena, as far as everybody knows it. A long press asks for all of it.
class ArenaTeamCharacterPortraitContainer final : public CharacterPortraitContainer {
 public:
  void Setup(const std::string& playerId, std::int32_t teamIdx);

 private:
  void OnLongPress() override;

  std::string playerId_;
  std::int32_t teamIdx_ = -1;
  std::shared_ptr<Character> fullCharacter_;
};

/// A place on a board of the arena, with the team that won it.
class ArenaLeaderboardContentCell final : public GenericEventLeaderboardContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setPlayer(const QxLeaderboardRank& rank);

 private:
  void ShowTeam(const std::string& playerID);

  engine::Ref<engine::Text> trophyCountText_;
  std::vector<engine::Ref<ArenaTeamCharacterPortraitContainer>> characters_;
  std::string playerID_;  // who stands there now
};

}  // namespace corvane
