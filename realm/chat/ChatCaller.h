#pragma once

#include <memory>
#include <string>

#include "net/DigestLogin.h"
#include "net/XmlStream.h"
#include "realm/web/Door.h"

namespace corvane::realm {

class ChatServer;
class Player;

/// A client's connection to the chat server.
class ChatCaller final : public Door::Caller {
 public:
  ChatCaller(ChatServer& server, Door& door, Socket socket) : Caller(door, std::move(socket)), server_(server) {}

  std::shared_ptr<Player> player;  ///< set after the login
  std::string address;             ///< "id@host/resource", set after the binding

  void Send(const XmlElement& stanza);
  /// Answers with an error. `reason` is one of the conditions defined by the protocol.
  void Refuse(const XmlElement& stanza, std::string_view reason);
  /// Handles messages before the login is complete.
  void LogIn(const XmlElement& word);

 private:
  bool Hear(std::string_view bytes) override;
  void Left() override;
  void Greet();
  void Check(const XmlElement& answer);

  ChatServer& server_;
  XmlStream stream_;
  bool isGreeted_ = false;
  DigestLogin login_;
  std::shared_ptr<Player> proven_;  // has proved the password, but is not logged in yet
};

}  // namespace corvane::realm
