#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// Reads the body of one message and never past it. The first thing that does not fit is remembered with the field's
/// name and everything after it reads as nothing, so that the whole is asked once, at the end.
class WireReader {
 public:
  explicit WireReader(std::span<const std::uint8_t> body) : at_(body.data()), end_(body.data() + body.size()) {}

  bool Failed() const { return failed_ != nullptr; }
  const char* FailedField() const { return failed_; }
  std::size_t Left() const { return static_cast<std::size_t>(end_ - at_); }

 private:
  const std::uint8_t* at_;
  const std::uint8_t* end_;
  const char* failed_ = nullptr;
};

/// Appends to a buffer that its owner keeps from message to message.
class WireWriter {
 public:
  explicit WireWriter(std::vector<std::uint8_t>& out) : out_(out) {}

 private:
  std::vector<std::uint8_t>& out_;
};

}  // namespace corvane
