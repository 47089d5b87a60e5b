#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"

namespace corvane {

struct XmlElement;

/// A message or presence of the chat, as rooms and players' own messages need it.
struct XmppStanza {
  enum class Kind : std::uint8_t { Message, Presence };
  enum class Type : std::uint8_t { Normal, Chat, GroupChat, Headline, Error, Available, Unavailable, Other };
  Kind kind = Kind::Message;
  Type type = Type::Normal;
  std::string from = {};  ///< "room@domain/nickname", or "player@host/resource"
  std::string body = {};
  std::optional<DateTime> sent = std::nullopt;  ///< of what was kept for us: when it was said
  std::string errorCondition = {};
  std::string errorText = {};
  std::vector<std::int32_t> roomStatuses = {};  ///< 110: our own presence
  std::string realAddress = {};                 ///< whose it really is, where the room tells it

  /// Of an address: "room" and "room@domain".
  static std::string_view UserOf(std::string_view address);
  static std::string_view BareOf(std::string_view address);
};

/// One stream to a chat server, on a worker of its own. It logs in by DIGEST-MD5 and by nothing else, and only with a
/// server that proves that it knows the password, too: the password never leaves in a readable form.
/// All calls are the main thread's; what happened is told by `Poll`.
class XmppClient {
 public:
  struct Login {
    std::string host;  ///< also the domain
    std::string user;
    std::string password;
    std::string resource;
    std::int32_t port = 5222;

    bool operator==(const Login&) const = default;
  };
  /// Begins to connect.
  explicit XmppClient(Login login);
  ~XmppClient();

  enum class State : std::uint8_t { Opening, Active, Ended };
  State GetState() const;
  /// Takes the next state, and hands over each stanza that has come since the last time. It may end the client.
  void Poll(const std::function<void(const XmppStanza&)>& take);
  /// Says good-bye.
  void Close();

  // Nothing is sent unless it is active.
  void SendMessage(const std::string& to, const std::string& body, XmppStanza::Type type);
  /// Asks for at most that many lines of the history.
  void EnterRoom(const std::string& room, const std::string& nickname, std::int32_t history, DateTime since);
  void LeaveRoom(const std::string& room, const std::string& nickname);

 private:
  void Say(const XmlElement& element);

  class Worker;
  std::unique_ptr<Worker> worker_;
  State state_ = State::Opening;
  double giveUp_;  // when it has not opened by then
};

}  // namespace corvane
