/*
 * Makes the leaderboard screens available under their keys and adds an event action that opens one
 * of them. RegisterLeaderboards does all of this in one call. The examples at its end fill three
 * of the screens with fixed values.
 */
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/leaderboards/GenericEventLeaderboardScreenController.h"
#include "features/leaderboards/GuildRatingLeaderboardScreenController.h"
#include "features/leaderboards/GuildWarDataLeaderboardScreenController.h"
#include "features/leaderboards/LeaderboardRewardDialogController.h"
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"
#include "features/leaderboards/TorvelController.h"
#include "features/leaderboards/TorvelScreenController.h"
#include "foundation/Logger.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

// Opens the screen for a group of leaderboards, which subData names. Without a name there is
// nothing to show, so no screen is pushed.
void ShowEventBoards(const EventActions::Action& action) {
  if (action.subData.empty())
    return Logger::Log("EventDialog - tried to navigate to a genericLeaderboard, but no leaderboardID was specified");
  ScreenDirector::Director().PushScreenWithKey("GenericEventLeaderboard",
                                               [action](GenericEventLeaderboardScreenController& screen) {
                                                 // The lambda holds its own copy of the action, so it
                                                 // doesn't depend on the caller's object when the
                                                 // director runs it. The group is set before onDone
                                                 // reports the end of the action.
                                                 screen.initFromGroup(action.subData);
                                                 action.onDone();
                                               });
}

}  // namespace

void RegisterLeaderboards() {
  using engine::Templates;
  Templates::Components<LeaderboardScrollViewDataSource, TorvelController>();
  // PushScreenWithKey finds a screen by this key, so a renamed key must change in both places.
  // ShowEventBoards uses "GenericEventLeaderboard".
  Templates::Register<LeaderboardRewardDialogController>("LeaderboardRewardTiers");
  Templates::Register<GenericEventLeaderboardScreenController>("GenericEventLeaderboard");
  Templates::Register<GuildRatingLeaderboardScreenController>("GuildRank");
  Templates::Register<GuildWarDataLeaderboardScreenController>("GuildWarData");
  Templates::Register<TorvelScreenController>("Torvel");
  EventActions::Add("genericLeaderboard", ShowEventBoards, "GenericEventLeaderboard");
  Examples::Add([](LeaderboardRewardDialogController& dialog) {
    // Shows both forms of the rank label: rank 1 alone with one reward, and ranks 2 to 10 with
    // two.
    dialog.SetBands({{1, 1, {{"hard_currency", 50}}}, {2, 10, {{"hard_currency", 20}, {"soft_currency", 5000}}}});
  });
  Examples::Add([](GuildWarDataLeaderboardScreenController& screen) { screen.SetActivity("war"); });
  Examples::Add([](GenericEventLeaderboardScreenController& screen) { screen.initFromGroup("lantern_night"); });
}

}  // namespace corvane
