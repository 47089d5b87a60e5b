/*
 * Declares a dialog that lists leaderboard ranks: the Show override fills one cell from one
 * QxLeaderboardRank, as ItemsOf requires. The texts for the own rank and score are separate from
 * the list. The sort direction is kept as a flag beside the button, image and text that belong to
 * it.
 */
#pragma once

#include <map>
#include <string>

#include "features/leaderboards/GenericEventLeaderboardContentCell.h"
#include "protocol/leaderboard.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

/// "GuildRank": guilds by their rating from wars, with the number of wars that they won.
class GuildRatingLeaderboardScreenController : public ScreenDialogController,
                                               public ItemsOf<GenericEventLeaderboardContentCell, QxLeaderboardRank> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  // A coroutine: members that it reads after a wait may have changed since it started.
  engine::Routine Load();
  void OnSortDirectionClicked();
  void ShowDirection();
  void Show(GenericEventLeaderboardContentCell& cell, const QxLeaderboardRank& rank) override;

  engine::Ref<engine::Text> ownRankText_, ownScoreText_, sortDirectionText_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> sortDirectionButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
  bool sortNormal_ = true;  // best first
  std::map<std::string, std::int32_t> firstPlaces_;
};

}  // namespace corvane
