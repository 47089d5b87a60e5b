/*
 * Pins down the bytes of a message and how FrameCutter finds messages in a stream again. A frame
 * is the message's id in two bytes, then a length if the size can vary, then the content. The
 * length decides how much damage a bad message does: if its end is known, only that message is
 * dropped, otherwise the stream is lost until Reset.
 */
#include "net/Frames.h"

#include <gtest/gtest.h>

#include "protocol/account.h"
#include "protocol/login.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes Frame(const QxNetMessageBase& message) {
  Bytes bytes;
  WriteFrame(message, bytes);
  return bytes;
}

// The text sets the size of the frame: lengths of 300 and 20,000 do not fit into one byte.
QxLogin_LoginPlayerResponse Response(std::uint16_t id, std::size_t regionLength) {
  QxLogin_LoginPlayerResponse response;
  response.requestId = id;
  response.serverRegion = std::string(regionLength, 'r');
  return response;
}

TEST(Frames, HaveTheBytesThatTheServerExpects) {
  QxLogin_ConnectMessage connect;
  connect.requestId = 1;
  connect.connectData = "0|android|x|1";
  // After the id 0, 3 comes the length 16: two bytes for the request id, one for the text's length
  // of 13, and the 13 characters.
  EXPECT_EQ(Frame(connect),
            (Bytes{0, 3, 16, 0, 1, 13, '0', '|', 'a', 'n', 'd', 'r', 'o', 'i', 'd', '|', 'x', '|', '1'}));

  QxAccount_DateRequest date;  // has a fixed size, so no length
  date.requestId = 7;
  EXPECT_EQ(Frame(date), (Bytes{0x66, 0x51, 0, 7}));
  EXPECT_EQ(Frame(QxLogin_HangUpMessage()), (Bytes{0, 5}));
}

// However the bytes arrive, the messages are the same, and a bad one does not affect others.
TEST(Frames, AStreamContinuesAfterABadMessage) {
  const LogLines log;
  Bytes stream = Frame(Response(1, 300));
  const auto add = [&](const Bytes& bytes) { stream.insert(stream.end(), bytes.begin(), bytes.end()); };
  add({0, 4, 3, 1, 9, 'x'});        // a text of 9 bytes with only one of them
  add({0, 4, 5, 1, 1, 'x', 0, 5});  // longer than its content, with a rest that looks like a message
  add(Frame(QxLogin_HangUpMessage()));
  add(Frame(Response(2, 20'000)));

  // Single bytes split each id and length, portions of 7 cut at changing places, and the last
  // portion brings everything at once.
  for (const std::size_t portion : {std::size_t{1}, std::size_t{7}, stream.size()}) {
    FrameCutter cutter(MessageRegistry::ForClient);
    std::vector<std::unique_ptr<QxNetMessageBase>> messages;
    for (std::size_t at = 0; at < stream.size(); at += portion) {
      cutter.Append(std::span(stream).subspan(at, std::min(portion, stream.size() - at)));
      while (auto message = cutter.Next()) messages.push_back(std::move(message));
    }
    // A fourth message would mean that the 0, 5 inside the bad message was taken for a hang-up.
    ASSERT_EQ(messages.size(), 3u) << "in portions of " << portion;
    EXPECT_EQ(*messages[0], Response(1, 300));
    EXPECT_EQ(*messages[1], QxLogin_HangUpMessage());
    EXPECT_EQ(*messages[2], Response(2, 20'000));
    EXPECT_FALSE(cutter.Lost());
  }
  EXPECT_TRUE(log.Contain("Messages.login.QxLogin_ConnectStatusMessage, statusString")) << log.Text();
}

TEST(Frames, AStreamIsLostIfAMessageHasNoKnownEnd) {
  const LogLines log;
  // First an unknown id, then a known one whose length is invalid.
  for (const Bytes& bad : {Bytes{0xFF, 0xFE}, Bytes{0, 4, 0xFF, 0xFF, 0xFF, 0xFF}}) {
    Bytes stream = Frame(QxLogin_HangUpMessage());
    stream.insert(stream.end(), bad.begin(), bad.end());
    FrameCutter cutter(MessageRegistry::ForClient);
    cutter.Append(stream);
    EXPECT_TRUE(cutter.Next());
    // Next also returns null when it merely needs more bytes; Lost tells the two cases apart.
    EXPECT_FALSE(cutter.Next());
    EXPECT_TRUE(cutter.Lost());

    cutter.Reset();
    cutter.Append(Frame(QxLogin_HangUpMessage()));
    EXPECT_TRUE(cutter.Next());
  }
}

}  // namespace
}  // namespace corvane
