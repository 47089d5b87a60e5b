#pragma once

#include <functional>
#include <memory>
#include <string>

#include "account/FeatureManager.h"
#include "features/coop/CoopLaunchScreenResult.h"
#include "net/CommsManager.h"
#include "protocol/multiplayer.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {

class CoopRegion;
struct DailyNodeData;

/// Two members of a guild play together. What leads there runs through several screens, and so belongs to none.
class CoopGame final : public FeatureManager {
 public:
  explicit CoopGame(ClientAccountData& account) : account_(account) {}
  void Start(const LoginAccountData&) override;
  void LocalPlayerDidLogin() override;

  /// Shows the player's raid, or the result of a battle, which waits to be collected. False if there is neither.
  static bool CheckForReplay();
  /// Only members of a guild find partners: others are shown the way into one.
  static bool CheckForGuild();

  /// Only from the map, the outpost and the guild's screen. Elsewhere the player is told.
  static bool CheckValidScreen();

  using Region = std::shared_ptr<CoopRegion>;
  /// Opens a room for a floor, from 0, and its lobby, once the player can pay for the battle.
  static void AttemptToCreateCoopGame(const Region& region, std::int32_t floor);
  /// Into the room of another player; with all that must be checked first.
  static void JoinFromInvite(const QxGukey& leader, bool fromAnyScreen = false);
  /// What opens a room for a floor, without any lobby.
  static QxMultiplayer_StartMultiplayerRequest RoomFor(const CoopRegion& region, const DailyNodeData& floor);
  /// In the room where the player is.
  static void BeginBattle(const CoopLaunchScreenResult& launch);
  /// An ally's team comes along, which the player does not see at work.
  static void BeginRaid(const Region& region, const CoopLaunchScreenResult& launch);

  /// Tells the answer, or null when there was none: then the game goes on after the next login, which comes by itself
  /// when the line is gone.
  template <class Request, class Then>
  static void Ask(Request request, TapShieldType shield, Then then) {
    CommsManager::Instance().Request(
        std::move(request), {.shield = shield},
        [then = std::move(then)](ResponseResult result, const auto* response) mutable {
          if (result == ResponseResult::FAILURE)
            CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
          then(response);
        });
  }

 private:
  template <class Request>
  static void EnterLobby(Request request, std::function<void(const std::string& reason)> onRefused,
                         std::function<void()> onEntered);

  const ClientAccountData& account_;
};

}  // namespace corvane
