#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"
#include "protocol/hero.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {

/// Takes the client from "nobody is logged in" to "logged in", and back.
class LoginManager final : public Session, public IService, public Tracked {
 public:
  LoginManager();

  /// How far it is, from 0 to 1, and what it does, in the player's language.
  using OnLoginProgress = std::function<void(float progress, const std::string& status)>;
  /// Everything from the launch to the player's heroes. Gives why it failed, as a key or a text for the player, and
  /// nothing when the player is logged in.
  engine::RoutineOf<std::string> Login(OnLoginProgress progress);

  /// The heroes of the player, as the server sent them.
  const std::vector<QxItem_HeroItem>& Heroes() const { return heroes_; }

  bool LoggedIn() const override { return loggedIn_; }
  const GameLaunchData& LaunchData() const override;
  ClientAccountData& LocalPlayer() const override;
  void GiveUpReconnecting() override {}
  void ForceLogout(std::string_view reason) override;

 private:
  engine::Routine AskForLaunch();
  std::string ContentAddress() const;  ///< of this version's content
  engine::Routine LoadContent(OnLoginProgress progress);
  engine::Routine Connect();
  engine::Routine LoadAccount();
  void OnConnectionLost();

  std::optional<GameLaunchData> launch_;
  std::vector<QxItem_HeroItem> heroes_;
  bool loggedIn_ = false;
};

}  // namespace corvane
