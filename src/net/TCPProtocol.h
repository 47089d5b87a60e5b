#pragma once

#include "net/Frames.h"
#include "net/ProtocolBase.h"

namespace corvane {

/// A connection over TCP.
class TCPProtocol final : public ProtocolBase {
 public:
  explicit TCPProtocol(const ProtocolOptions& options) : ProtocolBase(options) {}
  ~TCPProtocol() override { Join(); }

 private:
  void Run(std::stop_token stop) override;
  /// False when the connection is over.
  bool Receive(const Socket& socket);
  void ReceiveRest(const Socket& socket);
  /// False when the socket refuses; `errno` says why.
  bool Write(const Socket& socket);
  /// Whether something waits to be written.
  bool Pending();

  FrameCutter cutter_{MessageRegistry::ForClient};
  std::vector<std::uint8_t> incoming_ = std::vector<std::uint8_t>(64 << 10);
  Outgoing outgoing_;
  std::size_t written_ = 0;  // of the outgoing bytes
};

}  // namespace corvane
