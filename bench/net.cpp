// Sends messages over the loopback interface. A worker receives and decodes them, and the main thread takes them.
#include <benchmark/benchmark.h>
#include <enet/enet.h>
#include <poll.h>

#include <thread>

#include "foundation/Logger.h"
#include "net/Frames.h"
#include "net/ProtocolBase.h"
#include "protocol/performance.h"
#include "realm/web/Sockets.h"

namespace {

using namespace corvane;

// Messages per round in the benchmarks that measure receiving.
constexpr int Batch = 1000;

std::vector<std::uint8_t> Frame(const QxNetMessageBase& message) {
  std::vector<std::uint8_t> frame;
  WriteFrame(message, frame);
  return frame;
}

/// A typical response of the server.
const std::vector<std::uint8_t>& Message() {
  // Encoded once, so the loops measure sending and receiving without the encoding of this
  // response.
  static const auto frame = [] {
    QxPerformance_PingResponse response;
    response.failReasonStr = "a text as long as those that say why something was refused";
    return Frame(response);
  }();
  return frame;
}

// Events without a message, which report something else about the connection, are taken too but
// not counted.
std::size_t Take(ProtocolBase& protocol) {
  std::size_t messages = 0;
  for (const ConnectionEvent& event : protocol.TakeEvents()) messages += event.message != nullptr;
  return messages;
}

/// A connection whose other end belongs to the benchmark.
struct Tcp {
  Tcp() {
    Logger::SetLocalSink({});
    // Port 0 lets the system choose a free port, which PortOf then reads for the client. The loop
    // below repeats Accept until the connection has arrived.
    const Socket listener = realm::ListenTcp("127.0.0.1", 0);
    protocol = ProtocolBase::Open({.Host = "127.0.0.1", .Port = realm::PortOf(listener)});
    while (!server) server = realm::Accept(listener);
  }

  void Send(std::span<const std::uint8_t> bytes) const {
    // The socket may accept only part of the bytes, so the rest is offered again after waiting for
    // room. MSG_NOSIGNAL turns a closed connection into an error result instead of a signal that
    // ends the process.
    while (!bytes.empty()) {
      pollfd ready{server.Handle(), POLLOUT, 0};
      poll(&ready, 1, -1);
      const auto sent = send(server.Handle(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent > 0) bytes = bytes.subspan(static_cast<std::size_t>(sent));
    }
  }
  // Waits for the request and drops its bytes without decoding. One read is enough because a
  // single request is under way at a time.
  void Await() const {
    pollfd ready{server.Handle(), POLLIN, 0};
    poll(&ready, 1, -1);
    char bytes[4096];
    if (recv(server.Handle(), bytes, sizeof bytes, 0) <= 0) throw std::runtime_error("The connection ended");
  }

  // Members are destroyed in reverse order, so the protocol goes before the socket at its other
  // end.
  Socket server;
  std::unique_ptr<ProtocolBase> protocol;
};

void TcpReceive(benchmark::State& state) {
  const Tcp tcp;
  std::vector<std::uint8_t> batch;
  // One contiguous block keeps the sending side cheap: a few large writes instead of a thousand
  // small ones.
  for (int i = 0; i < Batch; ++i) batch.insert(batch.end(), Message().begin(), Message().end());
  for (auto _ : state) {
    tcp.Send(batch);
    for (std::size_t got = 0; got < Batch; got += Take(*tcp.protocol)) std::this_thread::yield();
  }
  state.SetItemsProcessed(state.iterations() * Batch);
}
// Real time counts because a worker does much of the work, which the CPU time of the main thread
// would not show.
BENCHMARK(TcpReceive)->UseRealTime();

void TcpRoundTrip(benchmark::State& state) {
  const Tcp tcp;
  const auto request = Frame(QxPerformance_PingRequest());
  for (auto _ : state) {
    tcp.protocol->SendBytes(request);
    // The request has to leave before Await, which blocks without a time limit.
    tcp.protocol->Flush();
    tcp.Await();
    tcp.Send(Message());
    while (!Take(*tcp.protocol)) std::this_thread::yield();
  }
}
BENCHMARK(TcpRoundTrip)->UseRealTime();

void EnetReceive(benchmark::State& state) {
  Logger::SetLocalSink({});
  // ENet wants the host in network byte order. Port 0 again means a free port, so the real one is
  // read back from the socket below.
  const ENetAddress any{htonl(INADDR_LOOPBACK), 0};
  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> host(enet_host_create(&any, 1, 1, 0, 0), &enet_host_destroy);
  // ENet drops compressed datagrams at a host without a compressor, so this end needs one if the
  // client compresses.
  enet_host_compress_with_range_coder(host.get());
  ENetAddress address;
  enet_socket_get_address(host->socket, &address);
  const auto protocol =
      ProtocolBase::Open({.ProtocolType = ProtocolType::ENet, .Host = "127.0.0.1", .Port = address.port});
  ENetEvent event;
  // Services the host in waits of up to 10 ms until the first event, whose peer is the receiver of
  // all packets below.
  while (enet_host_service(host.get(), &event, 10) <= 0) {
  }
  for (auto _ : state) {
    // Sending only queues the packets. ENet copies the data and owns each queued packet.
    for (int i = 0; i < Batch; ++i)
      enet_peer_send(event.peer, 0, enet_packet_create(Message().data(), Message().size(), ENET_PACKET_FLAG_RELIABLE));
    ENetEvent none;
    // The host has no thread of its own: each call sends what is queued and handles
    // acknowledgements, without which reliable packets would stop flowing.
    for (std::size_t got = 0; got < Batch; got += Take(*protocol)) enet_host_service(host.get(), &none, 0);
  }
  state.SetItemsProcessed(state.iterations() * Batch);
}
BENCHMARK(EnetReceive)->UseRealTime();

}  // namespace
