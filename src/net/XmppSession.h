#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "net/DigestLogin.h"
#include "net/XmlStream.h"
#include "net/XmppClient.h"

namespace corvane {

/// The client's half of a conversation with a chat server, from its first words on: bytes in, bytes and stanzas out.
class XmppSession {
 public:
  explicit XmppSession(XmppClient::Login login);

  /// Hears what the server says. Throws Error, saying why, when the conversation is over.
  void Read(std::string_view bytes);
  /// Logged in, with a server that has proven who it is.
  bool IsActive() const { return phase_ == Phase::Active; }

  // Whoever takes them leaves them empty.
  std::string toSend;
  std::vector<XmppStanza> stanzas;

 private:
  enum class Phase : std::uint8_t { Mechanisms, Challenge, Proof, Binding, Active };

  void Open();
  void Take(const XmlElement& element);
  void Authenticate(const XmlElement& features);
  void Answer(const XmlElement& challenge);
  void TakeSuccess(const XmlElement& success);
  void Bind(const XmlElement& features);
  void TakeQuery(const XmlElement& query);
  void TakePresence(const XmlElement& presence);
  void TakeMessage(const XmlElement& message);
  void Say(const XmlElement& element);

  XmppClient::Login login_;
  DigestLogin digest_;
  XmlStream stream_;
  Phase phase_ = Phase::Mechanisms;
  std::map<std::string, std::string, std::less<>> occupants_;  // who they really are, where rooms tell it
  std::set<std::string, std::less<>> live_;                    // rooms that have told all of their history
};

namespace xmpp {

constexpr std::string_view Client = "jabber:client", Streams = "http://etherx.jabber.org/streams",
                           StreamErrors = "urn:ietf:params:xml:ns:xmpp-streams",
                           Sasl = "urn:ietf:params:xml:ns:xmpp-sasl", Tls = "urn:ietf:params:xml:ns:xmpp-tls",
                           Binding = "urn:ietf:params:xml:ns:xmpp-bind", Errors = "urn:ietf:params:xml:ns:xmpp-stanzas",
                           Roster = "jabber:iq:roster", Ping = "urn:xmpp:ping", Delay = "urn:xmpp:delay",
                           Addresses = "http://jabber.org/protocol/address", Rooms = "http://jabber.org/protocol/muc",
                           RoomUsers = "http://jabber.org/protocol/muc#user";

/// "2026-12-24T06:30:00Z"
std::string ToStamp(DateTime date);
/// Throws FormatError or OverflowError.
DateTime FromStamp(std::string_view stamp);

}  // namespace xmpp
}  // namespace corvane
