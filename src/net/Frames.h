#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// Appends the message as it travels: type id, the body's length unless its class has a fixed size, body.
/// Throws Error and appends nothing when the message cannot be written.
void WriteFrame(const QxNetMessageBase& message, std::vector<std::uint8_t>& out);

/// Cuts received bytes into messages. Client and realm each give the registry of what they may receive.
///
///   cutter.Append(bytes);
///   while (auto message = cutter.Next()) ...
///   if (cutter.Lost()) the connection has to end
///
/// A body that cannot be read is reported and passed over; the stream goes on behind it.
class FrameCutter {
 public:
  using Registry = const MessageRegistry::Entry* (*)(std::uint16_t typeId);

  /// No message comes near this size; a longer one is a fault or an attack.
  static constexpr std::size_t MaximumBody = 16 << 20;

  explicit FrameCutter(Registry registry) : registry_(registry) {}

  void Append(std::span<const std::uint8_t> bytes);
  /// The next whole message; null until more bytes come, and for good once the stream is lost.
  std::unique_ptr<QxNetMessageBase> Next();

  /// Whether the end of a frame could not be told: an unknown type id, or a body beyond the limit.
  bool Lost() const { return lost_; }
  /// Forgets what is left, so that another packet can be read by itself.
  void Reset();

 private:
  Registry registry_;
  std::vector<std::uint8_t> received_;
  std::size_t read_ = 0;  // of received_, by whole frames
  bool lost_ = false;
};

}  // namespace corvane
