#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// Appends the type id, the length of the body unless the class has a fixed size, and the body. If the message cannot
/// be written, throws Error and appends nothing.
void WriteFrame(const QxNetMessageBase& message, std::vector<std::uint8_t>& out);

/// Splits received bytes into messages. Client and realm use their own registries.
///
///   cutter.Append(bytes);
///   while (auto message = cutter.Next()) ...
///   if (cutter.Lost()) the connection must be closed
///
/// Invalid bodies are reported and skipped.
class FrameCutter {
 public:
  using Registry = const MessageRegistry::Entry* (*)(std::uint16_t typeId);

  /// Much more than any valid message needs.
  static constexpr std::size_t MaximumBody = 16 << 20;

  explicit FrameCutter(Registry registry) : registry_(registry) {}

  void Append(std::span<const std::uint8_t> bytes);
  /// Returns the next complete message. Returns null if more bytes are needed or the stream is lost.
  std::unique_ptr<QxNetMessageBase> Next();

  /// True after an unknown type id or a body above the limit, because the start of the next frame is unknown.
  bool Lost() const { return lost_; }
  /// Discards remaining bytes, so that the next packet starts with a new frame.
  void Reset();

 private:
  Registry registry_;
  std::vector<std::uint8_t> received_;
  std::size_t read_ = 0;  // complete frames at the start of received_, in bytes
  bool lost_ = false;
};

}  // namespace corvane
