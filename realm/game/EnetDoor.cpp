#include "realm/game/EnetDoor.h"

#include <enet/enet.h>
#include <poll.h>

#include <map>

#include "realm/web/Loop.h"
#include "realm/web/Sockets.h"

namespace corvane::realm {
namespace {

constexpr std::size_t maxClients = 64;
constexpr double serviceSeconds = 0.01;  // lost packets are only sent again during `Service`

}  // namespace

struct EnetDoor::State : std::enable_shared_from_this<State> {
  struct EnetLink final : Link {
    EnetLink(ENetHost* host, ENetPeer* peer) : host(host), peer(peer) {}

    void Send(std::span<const std::uint8_t> frame) override {
      if (!peer) return;
      ENetPacket* packet = enet_packet_create(frame.data(), frame.size(), ENET_PACKET_FLAG_RELIABLE);
      if (enet_peer_send(peer, 0, packet) != 0) enet_packet_destroy(packet);
      enet_host_flush(host);
    }

    void HangUp() override {
      if (peer) enet_peer_disconnect_later(peer, 0);
    }

    ENetHost* host;
    ENetPeer* peer;  // null after the client has disconnected
  };

  State(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver)
      : loop(loop), receiver(std::move(receiver)) {
    enet_initialize();
    const sockaddr_in where = LoopbackAddress(address, port);
    const ENetAddress enetAddress{where.sin_addr.s_addr, port};
    host = enet_host_create(&enetAddress, maxClients, 1, 0, 0);
    if (!host) throw PortTaken(address, port);
    enet_host_compress_with_range_coder(host);
  }

  ~State() {
    loop.Forget(host->socket);
    enet_host_destroy(host);
  }

  void Service() {
    ENetEvent event;
    while (enet_host_service(host, &event, 0) > 0) {
      if (event.type == ENET_EVENT_TYPE_CONNECT) {
        links[event.peer] = std::make_shared<EnetLink>(host, event.peer);
        if (!std::exchange(serving, true)) KeepServing();
      } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
        const auto link = std::move(links.extract(event.peer).mapped());
        link->peer = nullptr;
      } else {
        const std::unique_ptr<ENetPacket, void (*)(ENetPacket*)> packet(event.packet, &enet_packet_destroy);
        Receive(links.at(event.peer), {packet->data, packet->dataLength});
      }
    }
  }

  /// Each packet is one frame, so an invalid packet does not affect later ones.
  void Receive(const std::shared_ptr<EnetLink>& link, std::span<const std::uint8_t> packet) {
    link->cutter.Reset();
    link->cutter.Append(packet);
    while (const auto message = link->cutter.Next()) receiver(link, *message);
  }

  void KeepServing() {
    loop.After(serviceSeconds, [weak = weak_from_this()] {
      const auto self = weak.lock();
      if (!self) return;
      self->Service();
      self->serving = !self->links.empty();
      if (self->serving) self->KeepServing();
    });
  }

  Loop& loop;
  Receiver receiver;
  ENetHost* host;
  std::map<ENetPeer*, std::shared_ptr<EnetLink>> links;
  bool serving = false;
};

EnetDoor::EnetDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver)
    : state_(std::make_shared<State>(loop, address, port, std::move(receiver))) {}

EnetDoor::~EnetDoor() = default;

void EnetDoor::Open() {
  state_->loop.Watch(state_->host->socket, POLLIN, [this](short) { state_->Service(); });
}

void EnetDoor::HangUp() {
  for (const auto& [peer, link] : state_->links) link->HangUp();
}

}  // namespace corvane::realm
