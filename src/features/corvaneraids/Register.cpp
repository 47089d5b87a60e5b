/*
 * Connects the boss raids to the rest of the client. RegisterCorvaneRaids adds the reminder, the
 * screens and dialogs with their template names, the manager and the handler for defeated bosses.
 * It also adds examples that fill the screens with the data of ExampleHunt. The lambdas and
 * RemindOfBounty read the player and the game data only when they are called, so registering them
 * needs neither.
 */
#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/corvaneraids/BountyLaunchPanel.h"
#include "features/corvaneraids/CorvaneRaidBattleCompleteDialog.h"
#include "features/corvaneraids/CorvaneRaidBossDefeatedDialog.h"
#include "features/corvaneraids/CorvaneRaidBossSelectResultsController.h"
#include "features/corvaneraids/CorvaneRaidBossSelectView.h"
#include "features/corvaneraids/CorvaneRaidBountySelect.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/CorvaneRaidRegionController.h"
#include "features/corvaneraids/ExampleHunt.h"
#include "features/corvaneraids/MissionLaunchCorvaneRaidScreenController.h"
#include "features/corvaneraids/events.h"
#include "features/notifications/NotificationsHandler.h"
#include "net/ClientTime.h"
#include "services/LocalNotificationsManager.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

/// Reminds the player when the next heroes have finished resting.
void RemindOfBounty(const Reminders& remind) {
  const DateTime now = ClientTime::CurrentTime();
  const QxCorvaneRaid_RaidTask* first = nullptr;
  for (const QxCorvaneRaid_RaidTask& task : LocalPlayer().Get<CorvaneRaidManager>().Tasks())
    if (task.endDate > now && (!first || task.endDate < first->endDate)) first = &task;
  // Without a resting task no reminder is set. Otherwise there is a single one, naming the quality
  // of that task's bounty.
  if (first)
    remind.At(first->endDate, "notif_corvane_raid_complete1",
              {std::string(convertToString(first->request.bounty.quality))});
}

}  // namespace

void RegisterCorvaneRaids() {
  LocalNotificationsManager::Add({"corvaneRaidBountyComplete", RemindOfBounty});
  using engine::Templates;
  Templates::Register<CorvaneRaidBossSelectView>("CorvaneRaid");
  Templates::Register<CorvaneRaidBountySelect>("CorvaneRaidBounties");
  Templates::Register<MissionLaunchCorvaneRaidScreenController>("CorvaneRaidMissionLaunch");
  // RaidAttack.cpp opens the dialog by this name, so both must change together.
  Templates::Register<CorvaneRaidBattleCompleteDialog>("CorvaneRaidBountyResults");
  Templates::Register<CorvaneRaidBossDefeatedDialog>("CorvaneRaidBossDefeated");
  Templates::Register<CorvaneRaidBossSelectResultsController>("CorvaneRaidBossResults");
  Templates::Components<CorvaneRaidRegionController, CorvaneRaidBountySummonScrollViewContentCell>();

  FeatureManager::Add<CorvaneRaidManager>();
  // Forwards the server's message to a static method, so the handler holds no pointer to a
  // manager.
  NotificationsHandler::On<CorvaneRaidBossDefeatedEvent>(
      [](const auto& event) { CorvaneRaidManager::OnBossKill_Event(event->msg); });

  Examples::Add([](CorvaneRaidBountySelect& screen) {
    const CorvaneRaidInfo hunt = ExampleHunt();
    // Choosing a bounty does nothing in the example.
    screen.Init(hunt.boss, hunt.bossC, [](const QxItem_RaidBountyItem&) {});
  });
  Examples::Add([](MissionLaunchCorvaneRaidScreenController& screen) { screen.Initialize(ExampleHunt()); });
  Examples::Add([](CorvaneRaidBattleCompleteDialog& dialog) {
    const CorvaneRaidInfo hunt = ExampleHunt();
    // The arguments follow the order in ShowResult. The damage summary and the ticket are empty,
    // and the same boss serves as the updated one, so its health doesn't change.
    dialog.Show(ExampleBounties(), {}, hunt, hunt.boss, {});
    dialog.Breakdown(ExampleScore());
  });
  Examples::Add([](CorvaneRaidBossDefeatedDialog& dialog) { dialog.Init(ExampleKill()); });
  Examples::Add(
      [](CorvaneRaidBossSelectResultsController& screen) { screen.Init(ExampleHunt().boss, "corvaneLeaderboard"); });
}

}  // namespace corvane
