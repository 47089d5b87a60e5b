#include "net/NativeENetProtocol.h"

#include <enet/enet.h>
#include <poll.h>

#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using std::chrono::milliseconds;

// Wait briefly while packets are unconfirmed, so that lost ones are resent quickly. Otherwise only keep the connection
// alive.
constexpr milliseconds Busy{10}, Idle{200};

struct DestroyHost {
  void operator()(ENetHost* host) const { enet_host_destroy(host); }
};

ENetAddress AddressOf(const ProtocolOptions& options, Deadline deadline, const std::stop_token& stop) {
  const SocketAddress found = LookUp(options.Host, options.Port, AF_INET, deadline, stop).at(0);
  sockaddr_in address;
  std::memcpy(&address, &found.storage, sizeof address);
  return {address.sin_addr.s_addr, static_cast<enet_uint16>(options.Port)};
}

}  // namespace

void NativeENetProtocol::Run(std::stop_token stop) {
  static const bool initialized = enet_initialize() == 0;
  if (!initialized) throw Error("ENet cannot be initialized");

  const std::unique_ptr<ENetHost, DestroyHost> host(enet_host_create(nullptr, 1, Channels, 0, 0));
  if (!host || enet_host_compress_with_range_coder(host.get()) != 0) throw Error("Cannot open a socket for ENet");
  host->maximumPacketSize = FrameCutter::MaximumBody + 16;

  const ENetAddress address = AddressOf(options_, In(ConnectTime), stop);
  ENetPeer* peer = enet_host_connect(host.get(), &address, Channels, 0);
  if (!peer || !Connect(host.get(), peer, stop)) return;
  Connected();
  peer->data = this;
  // A disconnect discards packets that were not taken yet, so take them before reading each datagram.
  host->intercept = [](ENetHost* host, ENetEvent*) {
    ENetEvent event;
    while (enet_host_check_events(host, &event) > 0) static_cast<NativeENetProtocol*>(host->peers->data)->Take(event);
    return 0;
  };

  while (!stop.stop_requested()) {
    Send(peer);
    if (!Receive(host.get())) return;
    Wait(host.get(), enet_list_empty(&peer->sentReliableCommands) ? Idle : Busy);
  }

  // Send the remaining messages, then the disconnect.
  Send(peer);
  enet_peer_disconnect_later(peer, 0);
  const Deadline end = In(ClosingTime);
  while (Receive(host.get()) && std::chrono::steady_clock::now() < end) Wait(host.get(), Busy);
}

bool NativeENetProtocol::Connect(ENetHost* host, ENetPeer* peer, const std::stop_token& stop) {
  const Deadline end = In(ConnectTime);
  while (!stop.stop_requested() && std::chrono::steady_clock::now() < end) {
    ENetEvent event;
    if (enet_host_service(host, &event, 0) > 0) return event.type == ENET_EVENT_TYPE_CONNECT;
    Wait(host, Busy);
  }
  enet_peer_reset(peer);
  return false;
}

void NativeENetProtocol::Send(ENetPeer* peer) {
  outgoing_.Clear();
  TakeOutgoing(outgoing_);
  std::size_t start = 0;
  for (const std::size_t end : outgoing_.ends) {
    ENetPacket* packet = enet_packet_create(outgoing_.bytes.data() + start, end - start, ENET_PACKET_FLAG_RELIABLE);
    if (!packet || enet_peer_send(peer, 0, packet) != 0) {
      enet_packet_destroy(packet);
      throw Error("ENet cannot send");
    }
    start = end;
  }
}

bool NativeENetProtocol::Receive(ENetHost* host) {
  ENetEvent event;
  while (!over_ && enet_host_service(host, &event, 0) > 0) Take(event);
  return !over_;
}

void NativeENetProtocol::Take(const ENetEvent& event) {
  if (event.type == ENET_EVENT_TYPE_DISCONNECT) over_ = true;
  if (event.type != ENET_EVENT_TYPE_RECEIVE) return;
  cutter_.Reset();
  cutter_.Append({event.packet->data, event.packet->dataLength});
  enet_packet_destroy(event.packet);
  while (auto message = cutter_.Next()) Received(std::move(message));
}

void NativeENetProtocol::Wait(ENetHost* host, milliseconds time) {
  pollfd ready[] = {{host->socket, POLLIN, 0}, {wakeUp_.Handle(), POLLIN, 0}};
  poll(ready, std::size(ready), static_cast<int>(time.count()));
  if (ready[1].revents) wakeUp_.Clear();
}

}  // namespace corvane
