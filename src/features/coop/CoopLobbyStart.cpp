// Countdown and start of the battle after both players are ready, based on the server's time.
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/coop/CoopLobbySlot.h"
#include "features/coop/MissionLaunch2VBossScreenController.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/launch/LastUsedTeamManager.h"
#include "features/launch/LaunchCurrency.h"
#include "features/launch/TeamSlots.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using Lobby = MissionLaunch2VBossScreenController;

// Ticks at once and then twice a second until Tick returns false.
engine::Routine Lobby::RefreshClock() {
  constexpr double interval = 0.5;
  while (Tick()) co_await engine::RealSeconds(interval);
}

// Brings the lobby in line with the time left. Without a start time the team stays editable,
// shortly before the start it is locked, at zero the battle starts, and some time after that the
// lobby gives up. Returns false when the clock should stop.
bool Lobby::Tick() {
  SafeSetActive(countDownTimer_, battleStart_.has_value());
  if (!battleStart_) {
    if (isLocked_ && !gameAttemptedToStart_) LockTeam(false);
    return true;
  }
  const JsonObject& defs = GameData::Current().gameDefs;
  const auto seconds = static_cast<std::int32_t>((*battleStart_ - ClientTime::CurrentTime()).TotalSeconds());
  // With the default of 180, a difference of 185 is shown as 180 and one of -3 as 0. The inner max
  // keeps the upper limit from falling below 0, which std::clamp does not allow.
  const std::int32_t shown = std::clamp(seconds, 0, std::max(defs.GetOr("coop_dungeon_countdown_time", 180), 0));
  NullSafeSetText(countDownTimer_,
                  "<sprite name=clock> " + Localized("battle_starts_in_x_seconds") + ' ' + std::to_string(shown) + 's');
  const bool isClose = seconds <= defs.GetOr("coop_dungeon_countdown_time_all_ready", 5);
  if (!isClose && isLocked_) LockTeam(false);
  if (!isClose) return true;
  const bool isReady = isLocked_ || GetReadyToStartBattle();
  if (!ActiveAndEnabled()) return false;  // the lobby has closed
  // With the default of 10, `seconds` has to reach -11. This also ends a start that was attempted
  // but has not closed the lobby by then.
  if (seconds < -defs.GetOr("coop_dungeon_game_timeout", 10)) {
    Logger::Log("COOP_TIMEOUT", Logger::LocalAndRemote,
                {{"battleStart", std::to_string(battleStart_->ticks)},
                 {"clientTime", std::to_string(ClientTime::CurrentTime().ticks)},
                 {"timer", std::to_string(seconds)},
                 {"coopGameOfficiallyStarted", "False"},  // always false, since the lobby closes at the start
                 {"difficulty", std::to_string(difficulty_)}});
    LeaveBecause("coop_dungeon_timeout_title", "coop_dungeon_timeout_msg");
    return false;
  }
  // Ticks go on while StartBattle waits, for instance for the currency check. The flag keeps them
  // from starting the battle twice.
  if (isReady && seconds <= 0 && !std::exchange(gameAttemptedToStart_, true)) StartBattle();
  return ActiveAndEnabled();
}

// Locks the team once both players have heroes. Otherwise the first call reports the problem, with
// the leader checked first, and later calls just return false, so that the ticks do not repeat the
// dialog. A player without a team leaves the lobby, whereas one whose partner has no team stays
// but is no longer ready.
bool Lobby::GetReadyToStartBattle() {
  const auto lacksTeam = [this](const Slot& slot) {
    const QxMultiplayer_Team* team = TeamOf(slot->key());
    return !team || team->heroes.empty();
  };
  if (const Slot* missing = lacksTeam(leader_) ? &leader_ : lacksTeam(follower_) ? &follower_ : nullptr) {
    if (std::exchange(hasToldOfMissingTeam_, true)) return false;
    const std::string why = Localized("coop_dungeon_must_have_team_msg", {AsTyped((*missing)->AccountName())});
    if (*missing == Own()) {
      LeaveBecause("coop_dungeon_must_have_team_title", why);
    } else {
      SetReady(false);
      OnlyInform("coop_dungeon_must_have_team_title", why.c_str());
    }
    return false;
  }
  LockTeam(true);
  return true;
}

void Lobby::StartBattle() {
  ShowPartnersTeam();
  if (!TeamOf(LocalPlayer().KesplayerGukey())) return;
  // Saved before the requirements are checked, so the team is remembered even if the player cannot
  // pay.
  LastUsedTeamManager::SetLastUsedTeam(metaData_.GetOr("regionKey", ""), teamSlots->IDs(TeamType::Player), true);
  CheckRequirements([this](const QxGukey& airshipID) { HandOverTeam(airshipID); }, {});
}

void Lobby::CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) {
  if (teamSlots->Heroes().empty())
    return OnlyInform("missionlaunch_title_no_characters", "missionlaunch_text_no_characters", std::move(onFailure));
  CheckCurrencyAndGo("coop_dungeon_energy", setup_.currencyCost, Bound(this, [then = std::move(then)] { then({}); }));
}

void Lobby::HandOver(const MissionLaunchScreenResult& launch) {
  CoopLaunchScreenResult result;
  result.confirmFailReasonStr = launch.confirmFailReasonStr;
  result.selectedHeroIDs = launch.selectedHeroIDs;
  result.selectedAirshipID = launch.selectedAirshipID;
  result.leaderKey = room_.leaderGukey;
  result.metaData = metaData_;
  if (const QxMultiplayer_Team* partner = TeamOf(Other()->key())) result.allyTeams.push_back(*partner);
  leavesRoom_ = false;
  // Close may end the life of the lobby. The callback is therefore copied first, `result` has its
  // own copies of the data, and no member may be used afterwards.
  const auto tell = onResult_;
  Director().Close(*this);
  tell(launch.confirmed, result);
}

}  // namespace corvane
