#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace corvane {

class ClientAccountData;
class GameLaunchData;

/// The login as everyone else sees it. `app/` fills it in; until then nobody is logged in.
class Session {
 public:
  virtual ~Session() = default;
  static Session& Current();
  static void SetCurrent(std::shared_ptr<Session> session);

  virtual bool LoggedIn() const = 0;
  /// The reply of the last launch request; throws NullError before the first one.
  virtual const GameLaunchData& LaunchData() const = 0;
  /// The player's account; throws NullError when nobody is logged in.
  virtual ClientAccountData& LocalPlayer() const = 0;
  /// Whether there is one, also while a lost connection is made anew.
  virtual bool HasLocalPlayer() const { return false; }
  /// A connection that is lost stays lost until the next login.
  virtual void GiveUpReconnecting() = 0;
  /// There is newer content, which only a full login brings here.
  virtual void ShowNeedsAssetBundleUpdate() {}
  /// By which the platform service knows this device. It belongs in no log.
  virtual const std::string& NetworkID() {
    static const std::string none;
    return none;
  }
  /// The player is another one from now on, whom the server knew by an e-mail address.
  virtual void AccountRecovered() {}
  /// Back to the login screen. The reason is a localisation key or a text for the log, never a secret.
  virtual void ForceLogout(std::string_view reason) = 0;
};

}  // namespace corvane
