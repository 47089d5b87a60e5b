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

/// A message or presence of the chat.
struct XmppStanza {
  enum class Kind : std::uint8_t { Message, Presence };
  enum class Type : std::uint8_t { Normal, Chat, GroupChat, Headline, Error, Available, Unavailable, Other };
  Kind kind = Kind::Message;
  Type type = Type::Normal;
  std::string from = {};  ///< "room@domain/nickname" or "player@host/resource"
  std::string body = {};
  std::optional<DateTime> sent = std::nullopt;  ///< only for delayed messages: the time at which they were sent
  std::string errorCondition = {};
  std::string errorText = {};
  std::vector<std::int32_t> roomStatuses = {};  ///< 110 marks our own presence
  std::string realAddress = {};                 ///< the sender's real address, if the room reveals it

  /// Return "room" and "room@domain" of an address.
  static std::string_view UserOf(std::string_view address);
  static std::string_view BareOf(std::string_view address);
};

/// A connection to a chat server, on its own worker thread. It logs in only by DIGEST-MD5 and requires the server to
/// prove that it knows the password too, which is never sent. Main thread only. `Poll` reports what happened.
class XmppClient {
 public:
  struct Login {
    std::string host;  ///< also used as the domain
    std::string user;
    std::string password;
    std::string resource;
    std::int32_t port = 5222;

    bool operator==(const Login&) const = default;
  };
  /// Starts connecting.
  explicit XmppClient(Login login);
  ~XmppClient();

  enum class State : std::uint8_t { Opening, Active, Ended };
  State GetState() const;
  /// Updates the state and passes on the stanzas received since the last call. The callback may destroy the client.
  void Poll(const std::function<void(const XmppStanza&)>& take);
  /// Ends the stream properly.
  void Close();

  // These do nothing unless the client is active.
  void SendMessage(const std::string& to, const std::string& body, XmppStanza::Type type);
  /// Requests at most this many lines of history.
  void EnterRoom(const std::string& room, const std::string& nickname, std::int32_t history, DateTime since);
  void LeaveRoom(const std::string& room, const std::string& nickname);

 private:
  void Say(const XmlElement& element);

  class Worker;
  std::unique_ptr<Worker> worker_;
  State state_ = State::Opening;
  double giveUp_;  // deadline for the login
};

}  // namespace corvane
