// The dungeon for two when the server or the connection fails at the worst moment.
#include "features/coop/QxCoopTask.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "journeys/CoopJourney.h"
#include "protocol/currency.h"

namespace corvane {
namespace {

/// Continues from whatever the game shows, as a patient player would, until a reward has been collected.
class PatientPlayer : public CoopJourney, public testing::WithParamInterface<const char*> {
 protected:
  void PlayOn(const char* wayIn) {
    realm.Disturb(realm::Fault::Parse(GetParam()));
    for (int i = 0; i < 400 && (expected_ == 0 || !Session::Current().LoggedIn() || Task()); ++i) {
      game->driver.RunFor(0.5);
      engine::OutsideWork::AwaitOne(0.02);
      if (const auto* dialog = ScreenDirector::Director().CurrentDialog())
        AnswerDialog(dialog->ScreenKey());
      else if (const auto* screen = ScreenDirector::Director().CurrentScreen())
        GoOnFrom(screen->ScreenKey(), wayIn);
    }
    ASSERT_NE(expected_, 0) << log.Text();
    EXPECT_FALSE(Task()) << log.Text();
    EXPECT_EQ(Balance("soft_currency"), expected_) << "neither lost nor doubled";
    EXPECT_TRUE(LocalPlayer().getOccupiedItemIDsByContext(BusyContext::Any).empty());
  }

 private:
  static std::shared_ptr<QxCoopTask> Task() {
    if (!Session::Current().HasLocalPlayer()) return nullptr;
    const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
    return regions.empty() ? nullptr : regions.front()->coopTask();
  }
  void Expect(const std::vector<QxCurrency_Pair>& rewards) {
    if (expected_ != 0) return;
    expected_ = Balance("soft_currency");
    for (const QxCurrency_Pair& pair : rewards)
      if (pair.currencyKey == "soft_currency") expected_ += pair.currencyAmount;
  }
  void AnswerDialog(const std::string& key) {
    if (key == "CoopRaid" && Task() && Task()->IsComplete()) {
      Expect(Task()->GetTotalCurrencyAwardedByRaid());
      game->Tap("claimRewardsBtn");
    } else if (key == "CoopRaid") {
      game->Tap("speedUpButton");
    } else if (key == "CoopSyncResultsDialog") {
      if (Task()) Expect(Task()->record().rewards.currencyAwarded);
      game->Tap("doneButton");
    } else {
      game->Tap("ConfirmButton");
    }
  }
  void GoOnFrom(const std::string& key, const char* wayIn) {
    if (key == "LoginScreen") {
      game->Tap("PlayButton");
    } else if (key == "WorldMap") {
      PerformAction("worldmap|coop");
    } else if (key == "TempleCoop2vBoss_new") {
      game->Tap(wayIn);
    } else if (const auto* launch =
                   dynamic_cast<MissionLaunchBaseScreenController*>(ScreenDirector::Director().CurrentScreen())) {
      if (CanConfirm()) {
        game->Tap("confirmButton");
      } else if (launch->currentTeam().empty()) {
        game->Tap("normalHeroes");
        ChooseTeam();
      } else if (game->Tap("allyHeroes")) {
        game->driver.RunFor(1);
        game->Tap("playerNameTMP");
      }
    }
  }

  std::int64_t expected_ = 0;  // marks after collecting the reward
};

class RaidAtABadMoment : public PatientPlayer {};

TEST_P(RaidAtABadMoment, EndsAsUsual) {
  PlayOn("launchAsyncButton");
  EXPECT_EQ(Balance("coop_dungeon_energy"), 0);
  EXPECT_EQ(Balance("hard_currency"), 100 - 2 * 5);
}
INSTANTIATE_TEST_SUITE_P(, RaidAtABadMoment,
                         testing::Values("hangup:QxCoop_GetAsyncCoopAlliesRequest", "garble:QxCoop_BeginRaidRequest",
                                         "refuse:QxCoop_PreComputeRaidCompleteRequest",
                                         "garble:QxCoop_SpeedUpRaidRequest", "garble:QxCoop_CompleteRaidRequest"));

class BattleAtABadMoment : public PatientPlayer {};

TEST_P(BattleAtABadMoment, EndsAsUsual) {
  PlayOn("enterButton");
  EXPECT_EQ(Balance("coop_dungeon_energy"), 1);
}
INSTANTIATE_TEST_SUITE_P(, BattleAtABadMoment,
                         testing::Values("drop:QxMultiplayer_StartMultiplayerRequest", "refuse:QxCoop_BeginCoopRequest",
                                         "garble:QxCoop_BeginCoopRequest", "garble:QxCoop_EndCoopRequest"));

}  // namespace
}  // namespace corvane
