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
  bool Receive(std::span<const std::uint8_t> bytes);

  FrameCutter cutter_{MessageRegistry::ForClient};
};

}  // namespace corvane
