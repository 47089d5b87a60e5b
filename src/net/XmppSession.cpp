/*
 * Speaks the client side of XMPP as a state machine. Read feeds the parser and passes complete
 * elements to Take, which picks a method by namespace and name. The phase moves from Mechanisms
 * through Challenge and Proof to Binding, once the server has proven itself, and to Active after
 * the roster reply. Output gathers in toSend and chat events in stanzas, while problems that end
 * the session leave Read as exceptions. For rooms, occupants_ and live_ carry knowledge from
 * earlier stanzas over to later messages.
 */
#include "net/XmppSession.h"

#include <cstdio>
#include <utility>

#include "foundation/Errors.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

using namespace xmpp;

constexpr std::string_view mechanism = "DIGEST-MD5";

// The empty text stands for a missing attribute, which XMPP defines as normal.
constexpr std::pair<std::string_view, XmppStanza::Type> types[] = {
    {"", XmppStanza::Type::Normal},           {"normal", XmppStanza::Type::Normal},
    {"chat", XmppStanza::Type::Chat},         {"groupchat", XmppStanza::Type::GroupChat},
    {"headline", XmppStanza::Type::Headline}, {"error", XmppStanza::Type::Error}};

/// The error is named by an element next to the text.
void TakeError(const XmlElement& stanza, XmppStanza& into) {
  const XmlElement* error = stanza.Find("error");
  if (!error) return;
  // An error holding not-allowed and the text "Members only" gives the condition "not-allowed" and
  // that text. Of several conditions the last one stays.
  for (const XmlElement& child : error->children)
    (child.name == "text" ? into.errorText : into.errorCondition) = child.name == "text" ? child.text : child.name;
}

std::string FirstNameIn(const XmlElement& element) {
  return element.children.empty() ? "no reason" : element.children.front().name;
}

}  // namespace

std::string_view XmppStanza::BareOf(std::string_view address) { return address.substr(0, address.find('/')); }
// The part after the slash is cut first, because a nickname may contain an @: "chat/a@b" has no
// user, while "lobby@chat/Ann" gives "lobby".
std::string_view XmppStanza::UserOf(std::string_view address) {
  const std::string_view bare = BareOf(address);
  const std::size_t at = bare.find('@');
  return at == bare.npos ? std::string_view() : bare.substr(0, at);
}

// The password moves from login_ into digest_, so login_ must be declared before digest_.
XmppSession::XmppSession(XmppClient::Login login)
    : login_(std::move(login)),
      digest_{.user = login_.user, .password = std::exchange(login_.password, {}), .service = "xmpp/" + login_.host} {
  Open();
}

void XmppSession::Open() {
  // ToXml escapes the host but also closes the tag. Cutting the last two characters, "/>", keeps
  // it open, because everything sent later lies inside this element.
  const std::string root = XmlElement{"stream:stream", {}, {{"to", login_.host}, {"version", "1.0"}}}.ToXml();
  toSend += "<?xml version='1.0'?>" + root.substr(0, root.size() - 2) + " xmlns='" + std::string(Client) +
            "' xmlns:stream='" + std::string(Streams) + "'>";
}

void XmppSession::Say(const XmlElement& element) { toSend += element.ToXml(Client); }

void XmppSession::Read(std::string_view bytes) {
  stream_.Append(bytes);
  while (const auto element = stream_.Next()) Take(*element);
  // Checked last, so that elements before the end are still processed.
  if (stream_.Ended()) throw Error("The server has closed the stream.");
}

void XmppSession::Take(const XmlElement& element) {
  if (element.space == Streams && element.name == "error")
    throw Error("The server ends the stream: " + FirstNameIn(element));
  // Features arrive twice: before the login and again on the new stream after it.
  if (element.space == Streams && element.name == "features")
    return phase_ == Phase::Mechanisms ? Authenticate(element) : Bind(element);
  if (element.space == Sasl) {
    if (element.name == "challenge") return Answer(element);
    if (element.name == "success") return TakeSuccess(element);
    throw Error("The server refuses the login: " + FirstNameIn(element));
  }
  // Stanzas count only after the server's proof. The comparison relies on the order of the values
  // in Phase.
  if (phase_ < Phase::Binding || element.space != Client) return;
  if (element.name == "iq") TakeQuery(element);
  if (element.name == "presence") TakePresence(element);
  if (element.name == "message") TakeMessage(element);
}

// --- the login ---

void XmppSession::Authenticate(const XmlElement& features) {
  const XmlElement* tls = features.Find("starttls", Tls);
  if (tls && tls->Find("required")) throw Error("The server requires TLS, which this client does not support.");
  std::string offered;
  if (const XmlElement* mechanisms = features.Find("mechanisms", Sasl)) {
    for (const XmlElement& its : mechanisms->children) {
      if (its.text == mechanism) {
        phase_ = Phase::Challenge;
        return Say({"auth", std::string(Sasl), {{"mechanism", std::string(mechanism)}}});
      }
      offered += " " + its.text;
    }
  }
  throw Error("The server offers no safe login method, only:" + offered);
}

void XmppSession::Answer(const XmlElement& challenge) {
  const std::string text = FromBase64(challenge.text);
  // The first challenge is answered with our digest. The second must carry the server's proof and
  // needs only an empty response. In any other phase a challenge ends the session.
  if (phase_ == Phase::Challenge) {
    phase_ = Phase::Proof;
    return Say({"response", std::string(Sasl), {}, ToBase64(digest_.Answer(text))});
  }
  if (phase_ != Phase::Proof || !digest_.IsProvenBy(text)) throw Error("The server does not know the password.");
  phase_ = Phase::Binding;
  Say({"response", std::string(Sasl)});
}

void XmppSession::TakeSuccess(const XmlElement& success) {
  // The proof may be part of this element.
  if (phase_ == Phase::Proof && digest_.IsProvenBy(FromBase64(success.text))) phase_ = Phase::Binding;
  if (phase_ != Phase::Binding)
    throw Error("The server accepted the login without proving that it knows the password.");
  digest_ = {};
  // A new XML document follows the login. Restart is allowed here because Append has returned, and
  // the loop in Read then finds an empty queue.
  stream_.Restart();
  Open();
}

void XmppSession::Bind(const XmlElement& features) {
  if (phase_ != Phase::Binding || !features.Find("bind", Binding))
    throw Error("The server does not support resource binding.");
  // The id comes back in the reply and tells TakeQuery which step is complete.
  Say({"iq",
       {},
       {{"type", "set"}, {"id", "bind"}},
       {},
       {{"bind", std::string(Binding), {}, {}, {{"resource", {}, {}, login_.resource}}}}});
}

void XmppSession::TakeQuery(const XmlElement& query) {
  const std::string_view type = query.Attribute("type"), id = query.Attribute("id");
  // XMPP requires a reply to such requests. Ping and roster get an empty result, others an error,
  // for which Put replaces the type instead of adding a second one.
  if (type == "get" || type == "set") {
    XmlElement answer{"iq", {}, {{"type", "result"}, {"id", std::string(id)}}};
    if (!query.Attribute("from").empty()) answer.Put("to", query.Attribute("from"));
    if (!query.Find("ping", Ping) && !query.Find("query", Roster)) {
      answer.Put("type", "error");
      answer.children = {{"error", {}, {{"type", "cancel"}}, {}, {{"service-unavailable", std::string(Errors)}}}};
    }
    return Say(answer);
  }
  // Replies matter only during the login: the one to "bind" leads to the roster request, and the
  // one to "roster" makes the session active. The roster's content is not used.
  if (phase_ != Phase::Binding) return;
  if (type == "error") throw Error("The server refuses our " + std::string(id) + ".");
  if (id == "bind") {
    Say({"iq", {}, {{"type", "get"}, {"id", "roster"}}, {}, {{"query", std::string(Roster)}}});
    Say({"presence"});
  }
  if (id == "roster") phase_ = Phase::Active;
}

// --- received stanzas ---

void XmppSession::TakePresence(const XmlElement& presence) {
  const std::string_view type = presence.Attribute("type");
  XmppStanza stanza{.kind = XmppStanza::Kind::Presence,
                    .type = type.empty()            ? XmppStanza::Type::Available
                            : type == "unavailable" ? XmppStanza::Type::Unavailable
                            : type == "error"       ? XmppStanza::Type::Error
                                                    : XmppStanza::Type::Other,
                    .from = std::string(presence.Attribute("from"))};
  TakeError(presence, stanza);
  if (const XmlElement* user = presence.Find("x", RoomUsers)) {
    for (const XmlElement& child : user->children)
      if (child.name == "status") stanza.roomStatuses.push_back(ParseInteger<int>(child.Attribute("code")).value_or(0));
    if (const XmlElement* item = user->Find("item")) stanza.realAddress = item->Attribute("jid");
    // The key is room and nickname, so the entry must go when the occupant leaves: the next one
    // with this nickname may be someone else.
    if (stanza.type == XmppStanza::Type::Available && !stanza.realAddress.empty())
      occupants_[stanza.from] = stanza.realAddress;
    else
      occupants_.erase(stanza.from);
    // Our own presence means that we entered or left the room. Messages after it may be history
    // again, so their delays must count.
    if (std::ranges::count(stanza.roomStatuses, 110) > 0) live_.erase(std::string(XmppStanza::BareOf(stanza.from)));
  }
  stanzas.push_back(std::move(stanza));
}

void XmppSession::TakeMessage(const XmlElement& message) {
  const auto type = std::ranges::find(types, message.Attribute("type"), [](const auto& row) { return row.first; });
  XmppStanza stanza{.type = type == std::end(types) ? XmppStanza::Type::Normal : type->second,
                    .from = std::string(message.Attribute("from")),
                    .body = std::string(message.TextOf("body"))};
  TakeError(message, stanza);
  const XmlElement* delay = message.Find("delay", Delay);
  if (stanza.type == XmppStanza::Type::GroupChat) {
    const std::string_view room = XmppStanza::BareOf(stanza.from);
    // The subject marks the end of the history. Later messages are current, even if they claim a delay.
    if (live_.contains(room)) delay = nullptr;
    if (!message.Find("body") && message.Find("subject")) live_.emplace(room);
    // A nickname identifies the speaker only of a current message. In the history it may have
    // belonged to someone else, so there only the address that the message itself carries is used.
    if (!delay) {
      const auto speaker = occupants_.find(stanza.from);
      if (speaker != occupants_.end()) stanza.realAddress = speaker->second;
    } else if (const XmlElement* addresses = message.Find("addresses", Addresses)) {
      for (const XmlElement& address : addresses->children)
        if (address.Attribute("type") == "ofrom") stanza.realAddress = address.Attribute("jid");
    }
  }
  // An invalid or missing stamp drops just this message, while an exception leaving Read would end
  // the connection.
  try {
    if (delay) stanza.sent = FromStamp(delay->Attribute("stamp"));
  } catch (const Error&) {
    return;  // a delayed message needs a valid time
  }
  // Subject changes and other messages without a body are dropped, but errors are kept for their
  // condition.
  if (!stanza.body.empty() || stanza.type == XmppStanza::Type::Error) stanzas.push_back(std::move(stanza));
}

namespace xmpp {

std::string ToStamp(DateTime date) {
  char text[32];
  // The Z declares UTC, so the date must be in UTC.
  std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02dZ", date.Year(), date.Month(), date.Day(), date.Hour(),
                date.Minute(), date.Second());
  return text;
}

DateTime FromStamp(std::string_view stamp) {
  int year, month, day, hour, minute, second;
  // The copy gives sscanf a terminated text. All six numbers are required, but what follows them
  // is ignored: "2026-12-24T06:30:00.25Z" gives 06:30:00.
  if (std::sscanf(std::string(stamp).c_str(), "%4d-%2d-%2dT%2d:%2d:%2d", &year, &month, &day, &hour, &minute,
                  &second) != 6)
    throw FormatError("Invalid time stamp: " + std::string(stamp));
  return DateTime::FromDate(year, month, day, hour, minute, second);
}

}  // namespace xmpp
}  // namespace corvane
