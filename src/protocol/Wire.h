#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"

namespace corvane {

struct MessageClass;

/// Largest count or length, which takes 1 to 4 bytes.
inline constexpr std::uint32_t UINTV_MAX = 0x1FFFFFFF;
inline constexpr std::size_t MAXIMUM_UINT_BYTES = 4;

/// Reads the body of one message. After the first error it remembers the field's name and returns empty values, so the
/// caller needs to check only once, at the end.
class WireReader {
 public:
  explicit WireReader(std::span<const std::uint8_t> body) : at_(body.data()), end_(body.data() + body.size()) {}

  bool Failed() const { return failed_ != nullptr; }
  const char* FailedField() const { return failed_; }
  std::size_t Left() const { return static_cast<std::size_t>(end_ - at_); }

  std::uint16_t Read_uint16(const char* field);
  std::uint32_t Read_uintv(const char* field);
  /// Replaces invalid UTF-8.
  void Read_String(std::string& text, const char* field);
  /// Reads the size of a list whose elements have at least `smallest` bytes. Returns 0 if the body is too short for it.
  std::size_t Read_Count(std::size_t smallest, const char* field);

  /// Returns the next bytes, or null if there are not enough.
  const std::uint8_t* Take(std::size_t size) {
    if (Left() < size) return nullptr;
    const std::uint8_t* taken = at_;
    at_ += size;
    return taken;
  }
  void Fail(const char* field);
  /// Called if the fields from `firstField` on do not fit. Finds the first incomplete one.
  void Fail(const MessageClass& type, std::size_t firstField);

 private:
  void ReadAnyString(std::string& text, const char* field);

  const std::uint8_t* at_;
  const std::uint8_t* end_;
  const char* failed_ = nullptr;
};

/// Appends to a buffer that the owner reuses for many messages.
class WireWriter {
 public:
  explicit WireWriter(std::vector<std::uint8_t>& out) : out_(out) {}

  void Write_uint16(std::uint16_t value);
  void Write_uintv(std::uint32_t value);
  /// Appends uninitialised bytes for the caller to fill.
  std::uint8_t* Extend(std::size_t size) {
    out_.resize(out_.size() + size);
    return out_.data() + out_.size() - size;
  }

 private:
  std::vector<std::uint8_t>& out_;
};

}  // namespace corvane
