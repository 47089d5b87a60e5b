#include "realm/game/TcpDoor.h"

namespace corvane::realm {

struct TcpDoor::TcpLink final : Link, Door::Caller {
  TcpLink(Door& door, Socket socket, const Receiver& receiver) : Caller(door, std::move(socket)), receiver(receiver) {}

  void Send(std::span<const std::uint8_t> frame) override {
    Say({reinterpret_cast<const char*>(frame.data()), frame.size()});
  }
  void HangUp() override { SeeOut(); }

  bool Hear(std::string_view bytes) override {
    const auto self = std::static_pointer_cast<TcpLink>(shared_from_this());
    cutter.Append({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
    while (const auto message = IsLeaving() ? nullptr : cutter.Next()) receiver(self, *message);
    return !cutter.Lost();
  }

  const Receiver& receiver;
};

TcpDoor::TcpDoor(Loop& loop, const std::string& address, std::uint16_t port, Receiver receiver)
    : receiver_(std::move(receiver)), door_(loop, address, port, [this](Door& door, Socket socket) {
        return std::make_shared<TcpLink>(door, std::move(socket), receiver_);
      }) {}

}  // namespace corvane::realm
