/*
 * Tests the TCP and ENet connections directly at ProtocolBase, below the handling of requests.
 * Each test opens a protocol against a local peer, sends frames and compares the events that it
 * takes, whose order matters: messages that arrived must come before the end. The TCP peer can
 * stay idle because the system does its work, but ENet acts only while its host is served, so
 * those tests pass `serve` to the waiting loops.
 */
#include <enet/enet.h>
#include <gtest/gtest.h>

#include "Peer.h"
#include "foundation/Clock.h"
#include "net/ProtocolBase.h"
#include "protocol/login.h"
#include "protocol/performance.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using Kind = ConnectionEvent::Kind;

ProtocolOptions To(ProtocolType type, std::int32_t port) {
  return {.ProtocolType = type, .Host = "127.0.0.1", .Port = port};
}

std::vector<std::uint8_t> FrameOf(const QxNetMessageBase& message) {
  std::vector<std::uint8_t> frame;
  WriteFrame(message, frame);
  return frame;
}

void Send(ProtocolBase& protocol, const QxNetMessageBase& message) {
  protocol.SendBytes(FrameOf(message));
  protocol.Flush();
}

QxLogin_ConnectMessage Text(std::string text) {
  QxLogin_ConnectMessage message;
  message.connectData = std::move(text);
  return message;
}

/// Waits for this many events and returns them.
std::vector<ConnectionEvent> Take(
    ProtocolBase& protocol, std::size_t count, const std::function<void()>& meanwhile = [] {}) {
  std::vector<ConnectionEvent> events;
  EXPECT_TRUE(WaitUntil(
      [&] {
        // TakeEvents hands over only what is new, so the rounds are collected. More events than
        // asked for may be returned, and fewer after a timeout.
        std::ranges::move(protocol.TakeEvents(), std::back_inserter(events));
        return events.size() >= count;
      },
      meanwhile));
  return events;
}

std::vector<Kind> Kinds(const std::vector<ConnectionEvent>& events) {
  std::vector<Kind> kinds;
  for (const auto& event : events) kinds.push_back(event.kind);
  return kinds;
}

TEST(TCPProtocol, CarriesMessagesBothWaysAndDeliversThemBeforeTheEnd) {
  const LogLines log;
  Peer peer;
  const auto protocol = ProtocolBase::Open(To(ProtocolType::TCP, peer.Port()));
  peer.Accept();
  // Takes the Connected event away, so that the later events begin with the message.
  Take(*protocol, 1);

  // More than the socket takes at once, for a peer that reads later.
  const std::string large(8 << 20, 'x');
  Send(*protocol, Text(large));
  // Has to queue behind the large message and must not overtake it.
  Send(*protocol, Text("after it"));
  EXPECT_EQ(peer.Receive<QxLogin_ConnectMessage>().connectData, large);
  EXPECT_EQ(peer.Receive<QxLogin_ConnectMessage>().connectData, "after it");

  QxLogin_ConnectStatusMessage reason;
  reason.statusCode = QxLogin_LoginStatus::STATUS_LOGGED_OUT_CONNECTED_ELSEWHERE;
  peer.Send(reason);
  peer.HangUp();
  const auto events = Take(*protocol, 2);
  ASSERT_EQ(Kinds(events), (std::vector{Kind::Received, Kind::Disconnected}));
  EXPECT_EQ(*events[0].message, reason);
}

TEST(TCPProtocol, EndsIfTheStreamIsBrokenOrTheServerUnreachable) {
  const LogLines log;
  Peer peer;
  const auto lost = ProtocolBase::Open(To(ProtocolType::TCP, peer.Port()));
  peer.Accept();
  peer.Send(QxLogin_HangUpMessage());
  // After the unknown id the stream has no known end, so the valid hang-up in its last two bytes
  // is not delivered and the client ends the connection itself.
  peer.Send(std::vector<std::uint8_t>{0xFF, 0xFE, 0, 5});
  EXPECT_EQ(Kinds(Take(*lost, 3)), (std::vector{Kind::Connected, Kind::Received, Kind::Disconnected}));

  peer.StopListening();
  const auto refused = ProtocolBase::Open(To(ProtocolType::TCP, peer.Port()));
  // A refused attempt gives this single event, with neither Connected nor Disconnected.
  EXPECT_EQ(Kinds(Take(*refused, 1)), (std::vector{Kind::ConnectionFailed}));
  EXPECT_TRUE(log.Contain("Unable to connect socket synchronously: Connection refused")) << log.Text();
}

TEST(TCPProtocol, SendsItsLastMessageWhenClosed) {
  const LogLines log;
  Peer peer;
  const auto protocol = ProtocolBase::Open(To(ProtocolType::TCP, peer.Port()));
  peer.Accept();
  Take(*protocol, 1);
  Send(*protocol, Text("bye"));
  // Closing must not discard what is still to be sent: the peer gets the message first and then
  // the end.
  protocol->Close();
  EXPECT_EQ(peer.Receive<QxLogin_ConnectMessage>().connectData, "bye");
  EXPECT_EQ(peer.Receive(), nullptr);
  EXPECT_TRUE(WaitUntil([&] { return protocol->Ended(); }));
}

TEST(TCPProtocol, ArtificialLatencyDelaysAllEvents) {
  const LogLines log;
  const engine::Driver driver({.offScreen = true});
  Peer peer;
  ProtocolBase::SetArtificialLatency({3, 4});
  const auto protocol = ProtocolBase::Open(To(ProtocolType::TCP, peer.Port()));
  peer.Accept();
  peer.HangUp();
  EXPECT_TRUE(WaitUntil([&] { return protocol->Ended(); }));
  // The setting is shared by all protocols, so it is reset before the checks. Events that have
  // already occurred keep their delay.
  ProtocolBase::SetArtificialLatency({});
  // The connection has really ended by now, but its events are still held back.
  EXPECT_TRUE(protocol->TakeEvents().empty());
  // Skips the larger of the two values, so both events are due, and still in their order.
  Clock::Skip(TimeSpan::FromSeconds(4));
  EXPECT_EQ(Kinds(protocol->TakeEvents()), (std::vector{Kind::Connected, Kind::Disconnected}));
}

/// The other end of an ENet connection, on the test's own thread.
class ENetPeerOfTest {
 public:
  ENetPeerOfTest() {
    // Port 0 lets the system choose a free port, which Port() asks the socket for.
    const ENetAddress address{htonl(INADDR_LOOPBACK), 0};
    host_ = enet_host_create(&address, 1, 1, 0, 0);
    // ENet discards compressed packets if the receiving host has no compressor.
    enet_host_compress_with_range_coder(host_);
  }
  ~ENetPeerOfTest() { enet_host_destroy(host_); }

  std::int32_t Port() const {
    ENetAddress address;
    enet_socket_get_address(host_->socket, &address);
    // ENet gives the port in the byte order of the host, so it needs no conversion.
    return address.port;
  }
  // Handles what is pending without waiting. ENet also does its handshakes, acknowledgements and
  // repeated sending in here, so the connection makes no progress unless this is called again and
  // again.
  void Serve() {
    ENetEvent event;
    while (enet_host_service(host_, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_CONNECT) peer_ = event.peer;
      if (event.type == ENET_EVENT_TYPE_DISCONNECT) peer_ = nullptr;
      if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
      received.emplace_back(event.packet->data, event.packet->data + event.packet->dataLength);
      // A received packet belongs to the receiver, which must free it after copying the bytes.
      enet_packet_destroy(event.packet);
    }
  }
  // Needs a peer from an earlier Connect event. The packet is only queued and leaves with the next
  // Serve or flush; once queued, it belongs to ENet.
  void Send(const std::vector<std::uint8_t>& packet) {
    enet_peer_send(peer_, 0, enet_packet_create(packet.data(), packet.size(), ENET_PACKET_FLAG_RELIABLE));
  }
  // Ends the connection only after the queued packets have been delivered.
  void HangUp() { enet_peer_disconnect_later(peer_, 0); }
  /// Does not wait until the other side has received everything.
  void HangUpAtOnce() {
    // enet_peer_disconnect throws away what is still queued, so the packets are sent first. The
    // second flush sends the disconnection itself, without another Serve.
    enet_host_flush(host_);
    enet_peer_disconnect(peer_, 0);
    enet_host_flush(host_);
  }
  bool Connected() const { return peer_ != nullptr; }

  std::vector<std::vector<std::uint8_t>> received;

 private:
  ENetHost* host_;
  ENetPeer* peer_ = nullptr;
};

TEST(NativeENetProtocol, CarriesOneMessagePerPacketAndDropsOnlyBadOnes) {
  const LogLines log;
  ENetPeerOfTest peer;
  const auto serve = [&] { peer.Serve(); };
  const auto protocol = ProtocolBase::Open(To(ProtocolType::ENet, peer.Port()));
  // Nothing has been served yet, so these two messages must wait for the connection and then
  // arrive in this order.
  Send(*protocol, Text("sent before the connection was up"));
  Send(*protocol, Text("second"));
  EXPECT_EQ(Kinds(Take(*protocol, 1, serve)), (std::vector{Kind::Connected}));
  ASSERT_TRUE(WaitUntil([&] { return peer.received.size() == 2; }, serve));
  EXPECT_EQ(peer.received[0], FrameOf(Text("sent before the connection was up")));
  EXPECT_EQ(peer.received[1], FrameOf(Text("second")));

  peer.Send(FrameOf(QxPerformance_PingResponse()));
  // An unknown id costs only its own packet here, unlike in a TCP stream, because each packet
  // holds one message. The next packet claims a length of 100 but has one byte of it.
  peer.Send({0xFF, 0xFE, 1, 2, 3});
  peer.Send({0, 4, 100, 1});
  peer.Send(FrameOf(QxLogin_HangUpMessage()));
  peer.HangUp();
  const auto events = Take(*protocol, 3, serve);
  ASSERT_EQ(Kinds(events), (std::vector{Kind::Received, Kind::Received, Kind::Disconnected}));
  EXPECT_EQ(*events[0].message, QxPerformance_PingResponse());
  EXPECT_EQ(*events[1].message, QxLogin_HangUpMessage());
}

TEST(NativeENetProtocol, DeliversMessagesThatArriveRightBeforeTheEnd) {
  const LogLines log;
  ENetPeerOfTest peer;
  const auto protocol = ProtocolBase::Open(To(ProtocolType::ENet, peer.Port()));
  const auto serve = [&] { peer.Serve(); };
  Take(*protocol, 1, serve);
  // The client may report the connection before the peer has seen it, and Send needs the peer.
  ASSERT_TRUE(WaitUntil([&] { return peer.Connected(); }, serve));
  peer.Send(FrameOf(QxPerformance_PingResponse()));
  peer.Send(FrameOf(QxLogin_HangUpMessage()));
  peer.HangUpAtOnce();
  // Waits without `serve`: what the peer has already sent must be enough, as nothing is sent
  // again.
  EXPECT_EQ(Kinds(Take(*protocol, 3)), (std::vector{Kind::Received, Kind::Received, Kind::Disconnected}));
}

TEST(NativeENetProtocol, SendsItsLastMessageWhenClosed) {
  const LogLines log;
  ENetPeerOfTest peer;
  const auto serve = [&] { peer.Serve(); };
  const auto protocol = ProtocolBase::Open(To(ProtocolType::ENet, peer.Port()));
  Take(*protocol, 1, serve);
  Send(*protocol, Text("bye"));
  protocol->Close();
  // The peer must also see the end, so Close has to announce it and not just stop.
  EXPECT_TRUE(WaitUntil([&] { return protocol->Ended() && !peer.Connected(); }, serve));
  EXPECT_EQ(peer.received.size(), 1u);
}

}  // namespace
}  // namespace corvane
