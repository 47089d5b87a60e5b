/*
 * Plays the server's side of an XMPP connection without a network: text goes in through Read, and
 * the client's answers are taken from toSend. DigestLogin computes the proofs for both sides, so
 * LogIn can use it to act as a server that knows the password. The session tests cover logins that
 * must fail, then a successful one followed by room messages. The order of the words matters,
 * because the session moves on with each of them.
 */
#include "net/XmppSession.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(DigestLogin, ProvesThePasswordAsInTheStandard) {
  // The expected digests hold for exactly these values. ourNonce is therefore set by hand, as the
  // proof depends on it.
  DigestLogin login{.user = "chris",
                    .password = "secret",
                    .service = "imap/elwood.innosoft.com",
                    .realm = "elwood.innosoft.com",
                    .nonce = "OA6MG9tEQGm2hh",
                    .ourNonce = "OA6MHXh6VqTrRk"};
  EXPECT_EQ(login.Proof(DigestLogin::Side::Client), "d388dad90d4bbd760a152321f2143af7");
  EXPECT_TRUE(login.IsProvenBy("rspauth=ea40f60335c427b5527b84dbabcdfffd"));
  // This is the client's own proof. Sent back by the server it must not count, since repeating it
  // takes no knowledge of the password.
  EXPECT_FALSE(login.IsProvenBy("rspauth=d388dad90d4bbd760a152321f2143af7"));

  // Commas, escaped quotes and an equals sign inside the quoted values would break a reader that
  // simply splits at those characters. Of the two offered qop values, auth is the one to be used.
  const std::string answer =
      login.Answer("realm=\"a, \\\"b\\\"\",nonce=\"x=y\", qop=\"auth-int,auth\",algorithm=md5-sess");
  EXPECT_EQ(DigestLogin::Value(answer, "realm"), "a, \"b\"");
  EXPECT_EQ(DigestLogin::Value(answer, "nonce"), "x=y");
  // Answer has taken the realm and nonce over into login, so Proof now gives the same digest as
  // the answer that was sent.
  EXPECT_EQ(DigestLogin::Value(answer, "response"), login.Proof(DigestLogin::Side::Client));
  EXPECT_EQ(DigestLogin::Value(answer, "charset"), "utf-8");
  // The lack of auth among the qop values is what fails here, not the lack of a realm: the
  // challenge in LogIn has no realm either and is accepted.
  EXPECT_THROW(login.Answer("nonce=\"a\",qop=\"auth-int\",algorithm=md5-sess"), FormatError);
}

// The stream element stays open, because all that the server says later is a child of it.
constexpr const char* root =
    "<?xml version='1.0'?><s:stream xmlns='jabber:client' xmlns:s='http://etherx.jabber.org/streams'>";

std::string Mechanisms(const std::string& names) {
  return "<s:features><mechanisms xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>" + names + "</mechanisms></s:features>";
}
std::string Sasl(const std::string& name, const std::string& text) {
  return "<" + name + " xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>" + ToBase64(text) + "</" + name + ">";
}

/// Reads the words one by one. Returns the error that ends the session.
std::string ErrorAfter(XmppSession& session, std::initializer_list<std::string> words, std::string& heard) {
  try {
    for (const std::string& word : words) {
      session.Read(word);
      // Taking the text out empties toSend, so nothing is collected twice.
      heard += std::exchange(session.toSend, {});
    }
  } catch (const Error& error) {
    // Text that was prepared before the error counts too, or the search for the password would
    // miss it.
    heard += std::exchange(session.toSend, {});
    return error.what();
  }
  return "";
}

TEST(XmppSession, SendsNoPasswordToAServerThatDoesNotKnowIt) {
  const std::string safe = Mechanisms("<mechanism>DIGEST-MD5</mechanism>");
  const std::string challenge = Sasl("challenge", "nonce=\"n\",qop=\"auth\",algorithm=md5-sess");
  // The words of a case end where the session must give up. A success without the server's proof
  // is refused both before and after the challenge, and a wrong proof is refused as soon as it
  // arrives. The challenge with a nonce alone lacks the algorithm and qop.
  const struct {
    std::initializer_list<std::string> words;
    const char* error;
  } cases[] = {
      {{root, Mechanisms("<mechanism>PLAIN</mechanism><mechanism>X-OTHER</mechanism>")},
       "The server offers no safe login method, only: PLAIN X-OTHER"},
      {{root, "<s:features/>"}, "The server offers no safe login method, only:"},
      {{root, "<s:features><starttls xmlns='urn:ietf:params:xml:ns:xmpp-tls'><required/></starttls></s:features>"},
       "The server requires TLS, which this client does not support."},
      {{root, safe, Sasl("success", "")}, "The server accepted the login without proving that it knows the password."},
      {{root, safe, challenge, Sasl("success", "")},
       "The server accepted the login without proving that it knows the password."},
      {{root, safe, challenge, Sasl("challenge", "rspauth=00000000000000000000000000000000")},
       "The server does not know the password."},
      {{root, safe, Sasl("challenge", "nonce=\"n\"")}, "The server's challenge is not valid for DIGEST-MD5."},
      {{root, safe, challenge, "<failure xmlns='urn:ietf:params:xml:ns:xmpp-sasl'><not-authorized/></failure>"},
       "The server refuses the login: not-authorized"},
      {{root, "<s:error><host-gone xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></s:error>"},
       "The server ends the stream: host-gone"},
      {{root, "</s:stream>"}, "The server has closed the stream."},
  };
  for (const auto& c : cases) {
    // An error ends a session, so each case needs a new one.
    XmppSession session({.host = "chat.test", .user = "ann", .password = "opensesame", .resource = "client"});
    std::string heard;
    EXPECT_EQ(ErrorAfter(session, c.words, heard), c.error);
    EXPECT_FALSE(session.IsActive());
    EXPECT_EQ(heard.find("opensesame"), heard.npos);
    // The last base64 characters of a text depend on what follows it, so the searched text stops
    // before the end of the encoded password.
    EXPECT_EQ(heard.find("b3BlbnNlc2FtZ"), heard.npos) << "in base64";
  }
}

/// Plays an honest server.
void LogIn(XmppSession& session) {
  session.Read(root + Mechanisms("<mechanism>DIGEST-MD5</mechanism>"));
  // Drops the choice of mechanism, so that the next text taken from toSend is the answer to the
  // challenge.
  session.toSend.clear();
  session.Read(Sasl("challenge", "nonce=\"n\",qop=\"auth\",algorithm=md5-sess"));
  XmlStream heard;
  // XmlStream returns children of a root, but the client's answer is a bare element, so it gets a
  // root here.
  heard.Append("<s>" + std::exchange(session.toSend, {}));
  const std::string answer = FromBase64(heard.Next()->text);
  // The client chooses its own nonce. The server has to read it from the answer, or its proof
  // would not match.
  const DigestLogin known{.user = "ann",
                          .password = "opensesame",
                          .service = "xmpp/chat.test",
                          .nonce = "n",
                          .ourNonce = DigestLogin::Value(answer, "cnonce")};
  session.Read(Sasl("success", "rspauth=" + known.Proof(DigestLogin::Side::Server)));
  // After a successful login both sides start a new stream, hence the second root.
  session.Read(root + std::string("<s:features><bind xmlns='urn:ietf:params:xml:ns:xmpp-bind'/></s:features>"));
  session.Read("<iq type='result' id='bind'/><iq type='result' id='roster'/>");
}

TEST(XmppSession, KnowsTheRealSenderAndTime) {
  XmppSession session({.host = "chat.test", .user = "ann", .password = "opensesame", .resource = "client"});
  LogIn(session);
  ASSERT_TRUE(session.IsActive());

  // A room shows senders by nickname, as in r@rooms/Ben. The jid of the item tells which account
  // is behind it.
  const std::string user = "<x xmlns='http://jabber.org/protocol/muc#user'><item jid='ben@chat.test/client'/></x>";
  const std::string delay = "<delay xmlns='urn:xmpp:delay' stamp='2026-12-24T06:30:00Z'/>";
  const std::string claim =
      "<addresses xmlns='http://jabber.org/protocol/address'>"
      "<address type='ofrom' jid='cleo@chat.test'/></addresses>";
  const auto said = [&](const std::string& more) {
    return "<message type='groupchat' from='r@rooms/Ben'><body>hi</body>" + more + "</message>";
  };
  // The presence makes Ben's address known. Two history messages follow, then the subject ends the
  // history. The same delay and claim are sent again and must now be ignored. Once Ben has left,
  // his nickname no longer leads to an address.
  session.Read("<presence from='r@rooms/Ben'>" + user + "</presence>" + said(delay + claim) + said(delay) +
               "<message type='groupchat' from='r@rooms'><subject/></message>" + said(delay + claim) +
               "<presence from='r@rooms/Ben' type='unavailable'>" + user + "</presence>" + said(""));
  std::string heard;
  for (const XmppStanza& stanza : session.stanzas)
    if (stanza.kind == XmppStanza::Kind::Message) heard += (stanza.sent ? "then " : "now ") + stanza.realAddress + "; ";
  // Only messages of the history, which come before the room's subject, may have a date and another sender's address.
  EXPECT_EQ(heard, "then cleo@chat.test; then ; now ben@chat.test/client; now ; ");

  session.toSend.clear();
  // The answer must repeat the id and go to the sender, so that the server can match it with its
  // ping.
  session.Read("<iq type='get' id='7' from='chat.test'><ping xmlns='urn:xmpp:ping'/></iq>");
  EXPECT_EQ(session.toSend, "<iq type='result' id='7' to='chat.test'/>");
}

}  // namespace
}  // namespace corvane
