#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/raids/MultiRaidBillboard.h"
#include "features/raids/OOAScreen.h"
#include "features/raids/RaidAmountDialogController.h"
#include "features/raids/RaidProgressPanel.h"
#include "features/raids/RaidScreenController.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/rewards/ExampleRewards.h"
#include "net/ClientTime.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

/// A raid with a victory, a defeat and a battle in progress.
std::shared_ptr<QxRaidTask> ExampleRaid() {
  QxWorldMap_RaidTask raid;
  raid.raidState = QxWorldMap_RaidState::Active;
  raid.nodeKey = "story_1_1";
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (raid.participantIDs.size() < 5) raid.participantIDs.push_back(hero->uniqueID);
  using enum QxMission_MissionResult;
  for (const QxMission_MissionResult result : {Victory, Defeat, None, None}) {
    QxWorldMap_RaidTaskSegment& segment = raid.segments.emplace_back();
    segment.beginDate =
        ClientTime::CurrentTime() + TimeSpan::FromMinutes(4 * static_cast<int>(raid.segments.size()) - 14);
    segment.endDate = segment.beginDate + TimeSpan::FromMinutes(4);
    segment.result = result;
    if (result == Victory) segment.rewards = ExampleRewards();
  }
  return std::make_shared<QxRaidTask>(raid);
}

}  // namespace

void RegisterRaids() {
  using engine::Templates;
  Templates::Components<MultiRaidBillboard, RaidProgressPanel>();
  Templates::Register<OOAScreen>("OutOfAirships");
  Templates::Register<RaidAmountDialogController>("RaidAmount");
  Templates::Register<RaidScreenController>("Raid");
  Templates::Register<RaidStartDialogController>("RaidStart");

  Examples::Add([](RaidAmountDialogController& dialog) { dialog.Init(4, "energy", nullptr, -1, true); });
  Examples::Add([](RaidScreenController& dialog) { dialog.Initialize({ExampleRaid()}); });
  Examples::Add([](RaidStartDialogController& dialog) { dialog.Init(ExampleRaid(), nullptr); });
}

}  // namespace corvane
