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

/// The client's side of the protocol with a chat server, without the connection: takes bytes, gives bytes and stanzas.
class XmppSession {
 public:
  explicit XmppSession(XmppClient::Login login);

  /// Processes data from the server. Throws Error with the reason if the session has ended.
  void Read(std::string_view bytes);
  /// True after the login, when the server has proven that it knows the password.
  bool IsActive() const { return phase_ == Phase::Active; }

  // Filled by this class, emptied by the caller.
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
  std::map<std::string, std::string, std::less<>> occupants_;  // real addresses of occupants, if the room reveals them
  std::set<std::string, std::less<>> live_;                    // rooms that have sent their complete history
};

namespace xmpp {

constexpr std::string_view Client = "jabber:client", Streams = "http://etherx.jabber.org/streams",
                           StreamErrors = "urn:ietf:params:xml:ns:xmpp-streams",
                           Sasl = "urn:ietf:params:xml:ns:xmpp-sasl", Tls = "urn:ietf:params:xml:ns:xmpp-tls",
                           Binding = "urn:ietf:params:xml:ns:xmpp-bind", Errors = "urn:ietf:params:xml:ns:xmpp-stanzas",
                           Roster = "jabber:iq:roster", Ping = "urn:xmpp:ping", Delay = "urn:xmpp:delay",
                           Addresses = "http://jabber.org/protocol/address", Rooms = "http://jabber.org/protocol/muc",
                           RoomUsers = "http://jabber.org/protocol/muc#user";

/// Returns a text such as "2026-12-24T06:30:00Z".
std::string ToStamp(DateTime date);
/// Throws FormatError or OverflowError.
DateTime FromStamp(std::string_view stamp);

}  // namespace xmpp
}  // namespace corvane
