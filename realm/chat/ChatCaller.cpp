#include "realm/chat/ChatCaller.h"

#include "foundation/Errors.h"
#include "foundation/TextTools.h"
#include "net/XmppSession.h"
#include "realm/chat/ChatServer.h"

namespace corvane::realm {
namespace {

const std::string sasl(xmpp::Sasl);

}  // namespace

void ChatCaller::Send(const XmlElement& stanza) { Say(stanza.ToXml(xmpp::Client)); }

void ChatCaller::Refuse(const XmlElement& stanza, std::string_view reason) {
  if (!player) return Send({"failure", sasl, {}, {}, {{std::string(reason)}}});
  XmlElement answer{stanza.name, {}, {{"type", "error"}, {"from", std::string(stanza.Attribute("to"))}}};
  if (!stanza.Attribute("id").empty()) answer.Put("id", stanza.Attribute("id"));
  const XmlElement condition{std::string(reason), std::string(xmpp::Errors)};
  answer.children = {{"error", {}, {{"type", "cancel"}}, {}, {condition}}};
  Send(answer);
}

bool ChatCaller::Hear(std::string_view bytes) {
  server_.Remember(bytes);
  const auto self = std::static_pointer_cast<ChatCaller>(shared_from_this());
  try {
    stream_.Append(bytes);
    if (stream_.Root() && !std::exchange(isGreeted_, true)) Greet();
    while (const auto element = IsLeaving() ? std::nullopt : stream_.Next()) server_.Take(self, *element);
    return !stream_.Ended();
  } catch (const Error&) {
    Say("<stream:error><not-well-formed xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></stream:error></stream:stream>");
    SeeOut();
    return true;
  }
}

void ChatCaller::Left() { server_.Forget(*this); }

void ChatCaller::Greet() {
  Say("<?xml version='1.0'?><stream:stream xmlns='jabber:client' xmlns:stream='http://etherx.jabber.org/streams' "
      "version='1.0' from='" +
      server_.Host() + "'>");
  XmlElement features{"stream:features"};
  if (player) {
    features.children = {{"bind", std::string(xmpp::Binding)}};
  } else {
    XmlElement& mechanisms = features.children.emplace_back(XmlElement{"mechanisms", sasl});
    for (const std::string_view its : Split(server_.mechanisms, ' '))
      mechanisms.children.push_back({"mechanism", {}, {}, std::string(its)});
  }
  Send(features);
}

void ChatCaller::LogIn(const XmlElement& word) {
  if (word.name == "auth") {
    if (word.Attribute("mechanism") != "DIGEST-MD5") return Refuse(word, "invalid-mechanism");
    login_ = {.user = {}, .password = {}, .service = "xmpp/" + server_.Host(), .realm = server_.Host()};
    login_.nonce = QxGukey::NewRandom().ToString();
    const std::string challenge =
        "realm=\"" + login_.realm + "\",nonce=\"" + login_.nonce + "\",qop=\"auth\",charset=utf-8,algorithm=md5-sess";
    return Send({"challenge", sasl, {}, ToBase64(challenge)});
  }
  if (!proven_) return Check(word);
  player = std::move(proven_);
  Send({"success", sasl});
  stream_.Restart();
  isGreeted_ = false;
}

void ChatCaller::Check(const XmlElement& word) {
  const std::string answer = FromBase64(word.text);
  const auto its = server_.GetPlayers().Find(DigestLogin::Value(answer, "username"));
  if (login_.nonce.empty() || !its || its->chatPassword.empty()) return Refuse(word, "not-authorized");
  login_.user = its->id.ToString();
  login_.password = its->chatPassword;
  login_.ourNonce = DigestLogin::Value(answer, "cnonce");
  if (DigestLogin::Value(answer, "response") != login_.Proof(DigestLogin::Side::Client))
    return Refuse(word, "not-authorized");
  proven_ = its;
  Send({"challenge", sasl, {}, ToBase64("rspauth=" + login_.Proof(DigestLogin::Side::Server))});
}

}  // namespace corvane::realm
