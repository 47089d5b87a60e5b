#pragma once

#include <memory>
#include <string>

#include "net/DigestLogin.h"
#include "net/XmlStream.h"
#include "realm/web/Door.h"

namespace corvane::realm {

class ChatServer;
class Player;

/// A client's stream to the chat server.
class ChatCaller final : public Door::Caller {
 public:
  ChatCaller(ChatServer& server, Door& door, Socket socket) : Caller(door, std::move(socket)), server_(server) {}

  std::shared_ptr<Player> player;  ///< once logged in
  std::string address;             ///< "id@host/resource", once bound

  void Send(const XmlElement& stanza);
  /// Refuses what it has said, for one of the reasons that the protocol knows.
  void Refuse(const XmlElement& stanza, std::string_view reason);
  /// What it says before it is logged in.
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
  std::shared_ptr<Player> proven_;  // who only waits to be let in
};

}  // namespace corvane::realm
