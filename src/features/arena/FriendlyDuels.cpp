#include "features/arena/FriendlyDuels.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/pvp.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// Loads the player's team. After a reconnect the answer is late. It is then ignored if the player has left the screen.
static void LoadTeam(const std::string& playerID, std::function<void(const QxPVP_PlayerFullTeam* team)> onLoaded) {
  const engine::Ref screen(ScreenDirector::Director().CurrentScreen());
  const auto take = [screen, onLoaded = std::move(onLoaded)](bool success, const auto& teams) {
    if (screen != ScreenDirector::Director().CurrentScreen()) return;
    if (!success) return TellPlayer("label_error", "errormessage_serverfailedrespond");
    onLoaded(teams.front());
  };
  GlobalDataCache::clearDuelingTeamCacheForPlayer(playerID);  // the team may have changed since
  GlobalDataCache::getPlayerDuelingTeamData({playerID}, take, TapShieldType::Show);
}

void FriendlyDuels::BeginDuel(const std::string& playerID) {
  LoadTeam(playerID, [playerID](const QxPVP_PlayerFullTeam* its) {
    if (!its || its->team.heroes.empty())
      return TellPlayer("duelingHall_cant_fight_title", "duelingHall_cant_fight_msg");
    ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                                 [playerID, team = its->team](MissionLaunchScreenController& screen) {
                                                   screen.InitializeFromFriendlyPVPTeam(playerID, team);
                                                 });
  });
}

/// Saves the defenders and then closes the screen. After a failure it stays open for another try.
static void Defend(const std::vector<QxGukey>& heroIDs) {
  QxPVP_UpdateTeamRequest request;
  request.teamType = QxPVP_TeamType::FRIENDLY_DUEL;
  request.memberIDs = heroIDs;
  const engine::Ref launchScreen(ScreenDirector::Director().CurrentScreen());
  CommsManager::Instance().Request(
      std::move(request), {}, [heroIDs, launchScreen](ResponseResult result, const auto* response) {
        ClientAccountData& player = LocalPlayer();
        GlobalDataCache::clearDuelingTeamCacheForPlayer(player.KesplayerGukey().ToString());
        // The team is unknown until the server is asked again.
        if (!response) player.setHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL, {});
        if (!response || !response->success) return TellFailure(result, response);
        std::vector<std::shared_ptr<Character>> defenders;
        for (const QxGukey& id : heroIDs)
          if (auto hero = player.getHeroByID(id, true)) defenders.push_back(std::move(hero));
        player.setHeroesForPVPTeam(QxPVP_TeamType::FRIENDLY_DUEL, std::move(defenders));
        if (launchScreen) ScreenDirector::Director().Close(*launchScreen);
      });
}

static void ChooseDefendersInsteadOf(std::vector<QxGukey> current) {
  const auto mission = std::make_shared<MissionXML>();
  mission->TeamSize = GameData::Current().gameDefs.GetOr("max_team_size", 4);
  MissionLaunchSetup setup;
  setup.type = MissionType::SetFriendlyDefense;
  setup.mission = mission;
  setup.needsAirship = false;
  setup.initialIDs = std::move(current);
  setup.onResult = [](const MissionLaunchScreenResult& launch) {
    if (launch.confirmed) Defend(launch.selectedHeroIDs);
  };
  ScreenDirector::Director().PushScreenWithKey("MissionLaunch",
                                               [setup](MissionLaunchScreen& screen) { screen.Initialize(setup); });
}

void FriendlyDuels::ChooseDefenders() {
  LoadTeam(LocalPlayer().KesplayerGukey().ToString(), [](const QxPVP_PlayerFullTeam* its) {
    ChooseDefendersInsteadOf(its ? its->team.heroRefs : std::vector<QxGukey>());
  });
}

}  // namespace corvane
