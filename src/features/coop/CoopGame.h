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

/// Starts battles and raids in co-op dungeons. This involves several screens, so it belongs to none of them.
class CoopGame final : public FeatureManager {
 public:
  explicit CoopGame(ClientAccountData& account) : account_(account) {}
  void Start(const LoginAccountData&) override;
  void LocalPlayerDidLogin() override;

  /// Opens the player's raid or the uncollected result of a battle. Returns false if there is neither.
  static bool CheckForReplay();
  /// Only guild members can find partners. Offers other players to search a guild.
  static bool CheckForGuild();

  /// Returns true on the map, the outpost and the guild's screen. Otherwise tells the player.
  static bool CheckValidScreen();

  using Region = std::shared_ptr<CoopRegion>;
  /// Creates a room for a floor and opens its lobby, if the player can pay for the battle. Floors start at 0.
  static void AttemptToCreateCoopGame(const Region& region, std::int32_t floor);
  /// Joins another player's room after all necessary checks.
  static void JoinFromInvite(const QxGukey& leader, bool fromAnyScreen = false);
  /// Returns the request that creates a room for a floor.
  static QxMultiplayer_StartMultiplayerRequest RoomFor(const CoopRegion& region, const DailyNodeData& floor);
  /// Starts the battle of the player's current room.
  static void BeginBattle(const CoopLaunchScreenResult& launch);
  /// Starts a raid with an ally's team. The player does not see the battles.
  static void BeginRaid(const Region& region, const CoopLaunchScreenResult& launch);

  /// Sends a request and passes the response to `then`, or null if there was none. After a lost connection, the next
  /// login loads the current state.
  template <class Request, class Then>
  static void Ask(Request request, const RequestOptions& options, Then then) {
    CommsManager::Instance().Request(
        std::move(request), options, [then = std::move(then)](ResponseResult result, const auto* response) mutable {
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
