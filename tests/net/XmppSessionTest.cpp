#include "net/XmppSession.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(DigestLogin, ProvesThePasswordAsTheStandardSays) {
  DigestLogin login{.user = "chris",
                    .password = "secret",
                    .service = "imap/elwood.innosoft.com",
                    .realm = "elwood.innosoft.com",
                    .nonce = "OA6MG9tEQGm2hh",
                    .ourNonce = "OA6MHXh6VqTrRk"};
  EXPECT_EQ(login.Proof(DigestLogin::Side::Client), "d388dad90d4bbd760a152321f2143af7");
  EXPECT_TRUE(login.IsProvenBy("rspauth=ea40f60335c427b5527b84dbabcdfffd"));
  EXPECT_FALSE(login.IsProvenBy("rspauth=d388dad90d4bbd760a152321f2143af7"));

  const std::string answer =
      login.Answer("realm=\"a, \\\"b\\\"\",nonce=\"x=y\", qop=\"auth-int,auth\",algorithm=md5-sess");
  EXPECT_EQ(DigestLogin::Value(answer, "realm"), "a, \"b\"");
  EXPECT_EQ(DigestLogin::Value(answer, "nonce"), "x=y");
  EXPECT_EQ(DigestLogin::Value(answer, "response"), login.Proof(DigestLogin::Side::Client));
  EXPECT_EQ(DigestLogin::Value(answer, "charset"), "utf-8");
  EXPECT_THROW(login.Answer("nonce=\"a\",qop=\"auth-int\",algorithm=md5-sess"), FormatError);
}

constexpr const char* root =
    "<?xml version='1.0'?><s:stream xmlns='jabber:client' xmlns:s='http://etherx.jabber.org/streams'>";

std::string Mechanisms(const std::string& names) {
  return "<s:features><mechanisms xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>" + names + "</mechanisms></s:features>";
}
std::string Sasl(const std::string& name, const std::string& text) {
  return "<" + name + " xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>" + ToBase64(text) + "</" + name + ">";
}

/// Says what is given, one after the other, and gives the error that it ends with.
std::string ErrorAfter(XmppSession& session, std::initializer_list<std::string> words, std::string& heard) {
  try {
    for (const std::string& word : words) {
      session.Read(word);
      heard += std::exchange(session.toSend, {});
    }
  } catch (const Error& error) {
    heard += std::exchange(session.toSend, {});
    return error.what();
  }
  return "";
}

TEST(XmppSession, SaysNoPasswordToAServerThatDoesNotKnowIt) {
  const std::string safe = Mechanisms("<mechanism>DIGEST-MD5</mechanism>");
  const std::string challenge = Sasl("challenge", "nonce=\"n\",qop=\"auth\",algorithm=md5-sess");
  const struct {
    std::initializer_list<std::string> words;
    const char* error;
  } cases[] = {
      {{root, Mechanisms("<mechanism>PLAIN</mechanism><mechanism>X-OTHER</mechanism>")},
       "The server offers no safe login, but only: PLAIN X-OTHER"},
      {{root, "<s:features/>"}, "The server offers no safe login, but only:"},
      {{root, "<s:features><starttls xmlns='urn:ietf:params:xml:ns:xmpp-tls'><required/></starttls></s:features>"},
       "The server demands TLS, which is not spoken here."},
      {{root, safe, Sasl("success", "")}, "The server lets anybody in, and does not prove that it knows us."},
      {{root, safe, challenge, Sasl("success", "")},
       "The server lets anybody in, and does not prove that it knows us."},
      {{root, safe, challenge, Sasl("challenge", "rspauth=00000000000000000000000000000000")},
       "The server does not know the password."},
      {{root, safe, Sasl("challenge", "nonce=\"n\"")}, "The server's challenge is none for DIGEST-MD5."},
      {{root, safe, challenge, "<failure xmlns='urn:ietf:params:xml:ns:xmpp-sasl'><not-authorized/></failure>"},
       "The server refuses the login: not-authorized"},
      {{root, "<s:error><host-gone xmlns='urn:ietf:params:xml:ns:xmpp-streams'/></s:error>"},
       "The server ends the stream: host-gone"},
      {{root, "</s:stream>"}, "The server has closed the stream."},
  };
  for (const auto& c : cases) {
    XmppSession session({.host = "chat.test", .user = "ann", .password = "opensesame", .resource = "client"});
    std::string heard;
    EXPECT_EQ(ErrorAfter(session, c.words, heard), c.error);
    EXPECT_FALSE(session.IsActive());
    EXPECT_EQ(heard.find("opensesame"), heard.npos);
    EXPECT_EQ(heard.find("b3BlbnNlc2FtZ"), heard.npos) << "as base64 has it";
  }
}

}  // namespace
}  // namespace corvane
