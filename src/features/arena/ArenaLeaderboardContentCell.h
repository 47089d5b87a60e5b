#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

/// A hero of a player's last arena team, with public data only. A long press loads the details.
class ArenaTeamCharacterPortraitContainer final : public CharacterPortraitContainer {
 public:
  void Setup(const std::string& playerId, std::int32_t teamIdx);

 private:
  void OnLongPress() override;

  std::string playerId_;
  std::int32_t teamIdx_ = -1;
  std::shared_ptr<Character> fullCharacter_;
};

/// A rank on an arena leaderboard, with the player's team.
class ArenaLeaderboardContentCell final : public GenericEventLeaderboardContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setPlayer(const QxLeaderboardRank& rank);

 private:
  void ShowTeam(const std::string& playerID);

  engine::Ref<engine::Text> trophyCountText_;
  std::vector<engine::Ref<ArenaTeamCharacterPortraitContainer>> characters_;
  std::string playerID_;  // player shown now
};

}  // namespace corvane
