#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace corvane {

class ClientAccountData;
class GameLaunchData;

/// The state of the login. Implemented in `app/`. Without an implementation nobody is logged in.
class Session {
 public:
  virtual ~Session() = default;
  static Session& Current();
  static void SetCurrent(std::shared_ptr<Session> session);

  virtual bool LoggedIn() const = 0;
  /// The reply to the last launch request. Throws NullError before the first one.
  virtual const GameLaunchData& LaunchData() const = 0;
  /// The player's account. Throws NullError if nobody is logged in.
  virtual ClientAccountData& LocalPlayer() const = 0;
  /// Stays true while a lost connection is restored.
  virtual bool HasLocalPlayer() const { return false; }
  /// A lost connection is not restored until the next login.
  virtual void GiveUpReconnecting() = 0;
  /// True during a login or reconnect, unless a battle runs, which goes on without a connection.
  virtual bool AwaitsReconnect() const { return false; }
  /// True if requests are sent, now or after the reconnect. Otherwise they are cancelled at once.
  bool TakesRequests() const { return LoggedIn() || AwaitsReconnect(); }
  /// Called when newer content exists. Only a full login downloads it.
  virtual void ShowNeedsAssetBundleUpdate() {}
  /// Identifies this device to the platform service. Must not be logged.
  virtual const std::string& NetworkID() {
    static const std::string none;
    return none;
  }
  /// Called after the player recovered another account by e-mail.
  virtual void AccountRecovered() {}
  /// Returns to the login screen. The reason is a localisation key or a text for the log, never a secret.
  virtual void ForceLogout(std::string_view reason) = 0;
};

}  // namespace corvane
