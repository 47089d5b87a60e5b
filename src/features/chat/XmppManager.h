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

/// Keeps the connection to the chat server open while the player is logged in. Attempts to connect start at least five
/// seconds apart.
class XmppManager final : public Tracked {
 public:
  struct Hooks {
    std::function<void()> onConnected;  ///< called after each connection
    std::function<void(const XmppStanza&)> onStanza;
  };
  explicit XmppManager(Hooks hooks) : hooks_(std::move(hooks)) {}

  void InitializeConnection(XmppClient::Login login);
  void CloseConnection();
  bool IsInitialized() const { return login_.has_value(); }
  /// Returns true if the connection uses this login.
  bool IsInitializedWith(const XmppClient::Login& login) const { return login_ == login; }
  bool IsStreamActive() const { return client_ && client_->GetState() == XmppClient::State::Active; }
  /// Based on the presences from the server, which are only those of contacts.
  bool IsUserOnline(std::string_view user) const { return availablePresences_.contains(user); }
  /// Returns null while disconnected.
  XmppClient* Client() const { return IsStreamActive() ? client_.get() : nullptr; }

 private:
  void OpenConnection();
  void Step();
  void Take(const XmppStanza& stanza);

  const Hooks hooks_;
  std::optional<XmppClient::Login> login_;
  std::unique_ptr<XmppClient> client_;
  std::set<std::string, std::less<>> availablePresences_;  // names of users
  double lastConnectionAttempt_ = 0;
  engine::StepHold step_;
};

}  // namespace corvane
