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

/// Counts and lengths travel in 1 to 4 bytes.
inline constexpr std::uint32_t UINTV_MAX = 0x1FFFFFFF;
inline constexpr std::size_t MAXIMUM_UINT_BYTES = 4;

/// Reads the body of one message and never past it. The first thing that does not fit is remembered with the field's
/// name and everything after it reads as nothing, so that the whole is asked once, at the end.
class WireReader {
 public:
  explicit WireReader(std::span<const std::uint8_t> body) : at_(body.data()), end_(body.data() + body.size()) {}

  bool Failed() const { return failed_ != nullptr; }
  const char* FailedField() const { return failed_; }
  std::size_t Left() const { return static_cast<std::size_t>(end_ - at_); }

  std::uint16_t Read_uint16(const char* field);
  std::uint32_t Read_uintv(const char* field);
  /// Malformed UTF-8 is mended: whatever holds a text may show it.
  void Read_String(std::string& text, const char* field);
  /// The count of a list whose elements take at least `smallest` bytes each; 0 when they cannot all be there.
  std::size_t Read_Count(std::size_t smallest, const char* field);

  /// The next bytes, or null when they are not all there.
  const std::uint8_t* Take(std::size_t size) {
    if (Left() < size) return nullptr;
    const std::uint8_t* taken = at_;
    at_ += size;
    return taken;
  }
  void Fail(const char* field);
  /// The fields of a class from the given one on do not all fit: finds out which is cut.
  void Fail(const MessageClass& type, std::size_t firstField);

 private:
  void ReadAnyString(std::string& text, const char* field);

  const std::uint8_t* at_;
  const std::uint8_t* end_;
  const char* failed_ = nullptr;
};

/// Appends to a buffer that its owner keeps from message to message.
class WireWriter {
 public:
  explicit WireWriter(std::vector<std::uint8_t>& out) : out_(out) {}

  void Write_uint16(std::uint16_t value);
  void Write_uintv(std::uint32_t value);
  /// Room for as many bytes, for the caller to fill at once.
  std::uint8_t* Extend(std::size_t size) {
    out_.resize(out_.size() + size);
    return out_.data() + out_.size() - size;
  }

 private:
  std::vector<std::uint8_t>& out_;
};

}  // namespace corvane
