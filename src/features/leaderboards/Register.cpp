#include "engine/Templates.h"
#include "features/leaderboards/LeaderboardRewardDialogController.h"
#include "features/leaderboards/LeaderboardScrollViewDataSource.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterLeaderboards() {
  using engine::Templates;
  Templates::Components<LeaderboardScrollViewDataSource>();
  Templates::Register<LeaderboardRewardDialogController>("LeaderboardRewardTiers");
  Examples::Add([](LeaderboardRewardDialogController& dialog) {
    dialog.SetBands({{1, 1, {{"hard_currency", 50}}}, {2, 10, {{"hard_currency", 20}, {"soft_currency", 5000}}}});
  });
}

}  // namespace corvane
