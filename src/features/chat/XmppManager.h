#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/Driver.h"
#include "foundation/Tracked.h"
#include "net/XmppClient.h"

namespace corvane {

/// Keeps a connection to the chat server: one that ends or does not come about is made anew, five seconds after the
/// last attempt began.
class XmppManager final : public Tracked {
 public:
  struct Hooks {
    std::function<void()> onConnected;  ///< each time
    std::function<void(const XmppStanza&)> onStanza;
  };
  explicit XmppManager(Hooks hooks) : hooks_(std::move(hooks)) {}

  void InitializeConnection(XmppClient::Login login);
  void CloseConnection();
  bool IsInitialized() const { return login_.has_value(); }
  /// By whom, and with which secrets.
  bool IsInitializedWith(const XmppClient::Login& login) const { return login_ == login; }
  bool IsStreamActive() const { return client_ && client_->GetState() == XmppClient::State::Active; }
  /// As the server tells it of those whom the player knows.
  bool IsUserOnline(std::string_view user) const { return availablePresences_.contains(user); }
  /// Null while there is no connection.
  XmppClient* Client() const { return IsStreamActive() ? client_.get() : nullptr; }

 private:
  void OpenConnection();
  void Step();
  void Take(const XmppStanza& stanza);

  const Hooks hooks_;
  std::optional<XmppClient::Login> login_;
  std::unique_ptr<XmppClient> client_;
  std::set<std::string, std::less<>> availablePresences_;  // by the names of users
  double lastConnectionAttempt_ = 0;
  engine::StepHold step_;
};

}  // namespace corvane
