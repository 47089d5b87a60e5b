#pragma once

#include "net/Frames.h"
#include "net/ProtocolBase.h"

struct _ENetEvent;
struct _ENetHost;
struct _ENetPeer;

namespace corvane {

/// A connection over ENet, a reliable protocol on UDP. Uses one channel, the range coder, and one frame per packet.
class NativeENetProtocol final : public ProtocolBase {
 public:
  static constexpr std::size_t Channels = 1;

  explicit NativeENetProtocol(const ProtocolOptions& options) : ProtocolBase(options) {}
  ~NativeENetProtocol() override { Join(); }

 private:
  void Run(std::stop_token stop) override;
  bool Connect(_ENetHost* host, _ENetPeer* peer, const std::stop_token& stop);
  void Send(_ENetPeer* peer);
  /// Receives all waiting packets. Returns false if the connection has ended.
  bool Receive(_ENetHost* host);
  void Take(const _ENetEvent& event);
  /// Waits for data or for the main thread.
  void Wait(_ENetHost* host, std::chrono::milliseconds time);

  FrameCutter cutter_{MessageRegistry::ForClient};
  Outgoing outgoing_;
  bool over_ = false;
};

}  // namespace corvane
