// Feeds any bytes from a chat server to the client, before and after the login. The client must not crash, hang or send
// the password, and what it sends must be valid XML.
#include <cstdlib>

#include "foundation/Errors.h"
#include "net/XmppSession.h"

namespace {

using corvane::DigestLogin;
using corvane::XmppSession;

// The stream element stays open, as it does for a whole session. Besides being the server's
// greeting and one of the pieces, it goes in front of the client's output when that is checked as
// XML.
constexpr const char* root =
    "<?xml version='1.0'?><stream:stream xmlns='jabber:client' xmlns:stream='http://etherx.jabber.org/streams'>";

/// Random bytes seldom make XML, so those above 127 stand for these pieces.
constexpr std::string_view pieces[] = {"<message from='a@b/c' type='groupchat'>",
                                       "<message type='error'>",
                                       "</message>",
                                       "<presence from='a@b/c'>",
                                       "<presence from='a@b/c' type='unavailable'>",
                                       "</presence>",
                                       "<iq type='get' id='1'>",
                                       "<iq type='result' id='bind'>",
                                       "<iq type='error' id='roster'>",
                                       "</iq>",
                                       "<body>",
                                       "</body>",
                                       "<subject/>",
                                       "<error>",
                                       "</error>",
                                       "<text>",
                                       "</text>",
                                       "<gone/>",
                                       "<delay xmlns='urn:xmpp:delay' stamp='",
                                       "2026-12-24T06:30:00Z",
                                       "'/>",
                                       "'>",
                                       " type='",
                                       "<a>",
                                       "</a>",
                                       "<x xmlns='http://jabber.org/protocol/muc#user'>",
                                       "</x>",
                                       "<status code='110'/>",
                                       "<item jid='d@e/f'/>",
                                       "<addresses xmlns='http://jabber.org/protocol/address'>",
                                       "</addresses>",
                                       "<address type='ofrom' jid='d@e/f'/>",
                                       "<challenge xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>",
                                       "</challenge>",
                                       "bm9uY2U9Im4iLGFsZ29yaXRobT1tZDUtc2Vzcw==",
                                       "<success xmlns='urn:ietf:params:xml:ns:xmpp-sasl'/>",
                                       "<failure xmlns='urn:ietf:params:xml:ns:xmpp-sasl'/>",
                                       "<stream:features>",
                                       "</stream:features>",
                                       "<mechanisms xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>",
                                       "</mechanisms>",
                                       "<mechanism>DIGEST-MD5</mechanism>",
                                       "<mechanism>PLAIN</mechanism>",
                                       "<bind xmlns='urn:ietf:params:xml:ns:xmpp-bind'/>",
                                       "<stream:error>",
                                       "</stream:error>",
                                       "</stream:stream>",
                                       "<![CDATA[",
                                       "]]>",
                                       "<!--",
                                       "-->",
                                       "<!DOCTYPE a [",
                                       "<!ENTITY b 'c'>",
                                       "]>",
                                       "&b;",
                                       "&amp;",
                                       "&#",
                                       "\xC3\xBC",
                                       "\xC3",
                                       "\xEF\xBF\xBF",
                                       root};

// Turns fuzzer bytes into chat text. A byte below 128 is kept as a character, and a higher one
// selects a piece by its distance from 128, wrapping at the end of the table. So the bytes 128,
// 'h', 'i', 130 become "<message from='a@b/c' type='groupchat'>hi</message>". The table must not
// grow beyond 128 entries, or the last ones could not be reached.
std::string XmlOf(const std::uint8_t* data, std::size_t size) {
  std::string text;
  for (std::size_t i = 0; i < size; ++i) {
    if (data[i] < 128)
      text += static_cast<char>(data[i]);
    else
      text += pieces[(data[i] - 128u) % std::size(pieces)];
  }
  return text;
}

/// Plays an honest server up to the given step of the login.
void LogIn(XmppSession& session, int steps) {
  // Ends with '>' because it completes an opening tag whose name is put in front of it.
  const std::string sasl = " xmlns='urn:ietf:params:xml:ns:xmpp-sasl'>";
  // The steps build on each other: 0 sends nothing, 1 offers the login mechanism, 2 sends the
  // challenge, 3 accepts the answer and offers binding, and 4 completes the login.
  if (steps < 1) return;
  session.Read(root + ("<stream:features><mechanisms" + sasl) +
               "<mechanism>DIGEST-MD5</mechanism></mechanisms></stream:features>");
  if (steps < 2) return;
  // Leaves only the reply to the challenge in toSend, since the search below takes the first
  // element it finds there.
  session.toSend.clear();
  session.Read("<challenge" + sasl + corvane::ToBase64("nonce=\"n\",qop=\"auth\",algorithm=md5-sess") + "</challenge>");
  if (steps < 3) return;
  // Cuts out the text between the first '>' and the next '<'. For "<r>YWJj</r>", begin is 3 and
  // the length is 4, which gives "YWJj".
  const std::size_t begin = session.toSend.find('>') + 1;
  const std::string answer = corvane::FromBase64(session.toSend.substr(begin, session.toSend.find('<', begin) - begin));
  // The proof depends on the values of both sides, so the client's own nonce is taken from its
  // answer. The user, password and host must be those given to the session in
  // LLVMFuzzerTestOneInput, and the nonce that of the challenge above; otherwise the proof would
  // not match.
  const DigestLogin login{.user = "ann",
                          .password = "opensesame",
                          .service = "xmpp/chat.test",
                          .realm = {},
                          .nonce = "n",
                          .ourNonce = DigestLogin::Value(answer, "cnonce")};
  session.Read("<success" + sasl + corvane::ToBase64("rspauth=" + login.Proof(DigestLogin::Side::Server)) +
               "</success>");
  // XMPP starts a new stream after a successful authentication, so the header is sent a second
  // time.
  session.Read(root +
               std::string("<stream:features><bind xmlns='urn:ietf:params:xml:ns:xmpp-bind'/></stream:features>"));
  if (steps < 4) return;
  session.Read("<iq type='result' id='bind'/><iq type='result' id='roster'/>");
  // If the honest login stopped working, the inputs for step 4 would no longer reach an active
  // session. Aborting makes that visible.
  if (!session.IsActive()) std::abort();
}

}  // namespace

// The first byte chooses the login step, from 0 to 4, the second where the text is split, and the
// rest becomes the text. Inputs too short for the two control bytes are skipped.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size < 2) return 0;
  XmppSession session({.host = "chat.test", .user = "ann", .password = "opensesame", .resource = "client"});
  LogIn(session, data[0] % 5);
  // Drops the output of the honest login, so that the checks below judge only the replies to the
  // fuzzed text.
  session.toSend.clear();
  const std::string xml = XmlOf(data + 2, size - 2);
  const std::string_view text = xml;
  // Only corvane::Error is an accepted outcome. Another exception leaves the function and ends the
  // run as a crash.
  try {
    // In two parts, split anywhere.
    const std::size_t cut = text.size() * data[1] / 256;
    // The second byte is a fraction of 256: with 10 characters, 128 cuts after 5 and 255 after 9.
    // The cut is thus always within the text, and the session has to cope with a tag or character
    // that is continued in the next read.
    session.Read(text.substr(0, cut));
    session.Read(text.substr(cut));
  } catch (const corvane::Error&) {
    // In the game, the connection ends here.
  }
  // Runs after an error too, because replies may have been queued before it was thrown.
  if (session.toSend.find("opensesame") != std::string::npos) std::abort();
  // After a full login toSend no longer holds the client's stream header, so root is put in front
  // to give the stanzas a parent and declare their namespaces. Append is outside the try block, so
  // an error thrown by it ends the run.
  if (data[0] % 5 == 4) {
    corvane::XmlStream heard;
    heard.Append(root + session.toSend);
  }
  return 0;
}
