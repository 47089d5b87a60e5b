/*
 * Turns each band of ranks into one row with its rewards and a label for the ranks. Bind must come
 * before SetBands, which dereferences the list.
 */
#include "features/leaderboards/LeaderboardRewardDialogController.h"

#include "engine/ui/Text.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void LeaderboardRewardDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("scrollView", list_).Cells<GenericEventLeaderboardContentCell>(this);
}

void LeaderboardRewardDialogController::Show(GenericEventLeaderboardContentCell& cell,
                                             const LeaderboardRewardInfo& band) {
  cell.configureRewards(band.rewards);
  // The band from 1 to 1 gets the text with one number, the band from 2 to 10 the text with both.
  if (band.min == band.max)
    NullSafeSetTextFromLoc(cell.rankText, "corvane_raid_rewards_cell_name_single", {band.max});
  else
    NullSafeSetTextFromLoc(cell.rankText, "corvane_raid_rewards_cell_name_multiple", {band.min, band.max});
}

}  // namespace corvane
