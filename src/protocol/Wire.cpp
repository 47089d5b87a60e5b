/*
 * Implements the variable-length parts of the wire format, the date conversion and the error state
 * of WireReader. Bad input is reported through Fail, which remembers a field name and jumps to the
 * end of the data. Later reads then find no bytes and give zeros or empty texts, so callers may
 * check Failed() after several reads, but before they use the values.
 */
#include "protocol/Wire.h"

#include "foundation/TimeTools.h"
#include "protocol/Codec.h"
#include "protocol/MessageClass.h"
#include "protocol/Utf8.h"

namespace corvane {

namespace {

std::size_t WidthOf(const MessageField& field) {
  switch (field.kind) {
    case FieldKind::Boolean:
    case FieldKind::Int8:
    case FieldKind::UInt8:
    case FieldKind::Enum:
      return 1;
    case FieldKind::Int16:
    case FieldKind::UInt16:
      return 2;
    case FieldKind::Int64:
    case FieldKind::UInt64:
      return 8;
    case FieldKind::Gukey:
      return 16;
    // Covers 32-bit integers, floats and dates. The result has no meaning for lists, strings and
    // records, whose size varies.
    default:
      return 4;
  }
}

/// Checks up to 15 bytes at once. 16 bytes must be readable.
bool IsShortAscii(const std::uint8_t* text, std::size_t size) {
  // Reading from offset 16 - size gives a mask for the high bits of the text's bytes.
  static constexpr std::uint64_t highBits[] = {0x8080808080808080, 0x8080808080808080, 0, 0};
  // For a size of 3, the copy starts at byte 13 of highBits and gives three bytes of 0x80, then 13
  // zeros. Bytes after the text are thus read but ignored.
  std::uint64_t bytes[2], mask[2];
  std::memcpy(bytes, text, 16);
  std::memcpy(mask, reinterpret_cast<const std::uint8_t*>(highBits) + 16 - size, 16);
  return ((bytes[0] & mask[0]) | (bytes[1] & mask[1])) == 0;
}

}  // namespace

void Load(const std::uint8_t* at, DateTime& date) {
  std::int32_t seconds;
  Load(at, seconds);
  // The seconds are signed, so dates before the start date work too.
  date = {TimeTools::javaStartDate.ticks + seconds * TimeSpan::TicksPerSecond};
}

std::uint8_t* Store(std::uint8_t* at, DateTime date) {
  const std::int64_t seconds = TimeTools::GetUnixTimeStampUTCSeconds(date);
  // Dates outside the 32-bit range become the nearest limit instead of wrapping around.
  return Store(at, static_cast<std::int32_t>(std::clamp<std::int64_t>(seconds, INT32_MIN, INT32_MAX)));
}

void WireReader::Fail(const char* field) {
  // Keeps the first failure, since later ones only follow from it.
  if (!failed_) failed_ = field;
  at_ = end_;
}

// Finds the field at which a run of fixed-width fields is cut off. With 5 bytes left for an Int32
// and an Int16, the first leaves 1 byte, so the second is reported. Does nothing if all fields
// fit.
void WireReader::Fail(const MessageClass& type, std::size_t firstField) {
  std::size_t left = Left();
  for (std::size_t order = firstField; order < type.fields.size(); ++order) {
    // The fields are stored in display order, so each wire position must be searched. Every
    // position must exist, because the result is dereferenced unchecked.
    const auto& field =
        *std::find_if(type.fields.begin(), type.fields.end(), [&](const MessageField& f) { return f.order == order; });
    if (left < WidthOf(field)) return Fail(field.name.data());
    left -= WidthOf(field);
  }
}

std::uint16_t WireReader::Read_uint16(const char* field) {
  std::uint16_t value = 0;
  if (const std::uint8_t* at = Take(2))
    Load(at, value);
  else
    Fail(field);
  return value;
}

// Reverses Store_uintv: AC 02 gives 0x2C + (2 << 7) = 300. If the data ends inside the number, the
// result is 0 and not the part read so far.
std::uint32_t WireReader::Read_uintv(const char* field) {
  std::uint32_t value = 0;
  for (unsigned i = 0; at_ != end_; ++i) {
    const std::uint32_t byte = *at_++;
    if (i + 1 == MAXIMUM_UINT_BYTES) return value | byte << (7 * i);  // the last byte has no continuation bit
    value |= (byte & 0x7F) << (7 * i);
    if (byte < 0x80) return value;
  }
  Fail(field);
  return 0;
}

std::size_t WireReader::Read_Count(std::size_t smallest, const char* field) {
  const std::size_t count = at_ != end_ && *at_ < 0x80 ? *at_++ : Read_uintv(field);
  // Each element needs at least `smallest` bytes, so a short message cannot cause a huge
  // allocation by claiming a large count.
  if (count * smallest <= Left()) return count;
  Fail(field);
  return 0;
}

void WireReader::Read_String(std::string& text, const char* field) {
  // Fast path: most texts are short and ASCII.
  if (Left() > 16 && *at_ < 16 && IsShortAscii(at_ + 1, *at_)) {
    const std::size_t size = *at_;
    text = std::string(reinterpret_cast<const char*>(at_ + 1), size);
    at_ += 1 + size;
  } else {
    ReadAnyString(text, field);
  }
}

void WireReader::ReadAnyString(std::string& text, const char* field) {
  // After a failure the size is 0 and the text becomes empty.
  const std::size_t size = Read_Count(1, field);
  text.assign(reinterpret_cast<const char*>(at_), size);
  at_ += size;
  // Invalid UTF-8 is repaired and does not fail the message. The text can grow, as one bad byte
  // becomes the three bytes of U+FFFD.
  if (!IsUtf8(text)) text = MendUtf8(text);
}

void WireWriter::Write_uint16(std::uint16_t value) { Store(Extend(2), value); }
// GetSize_uintv throws for values that are too large before Extend is called, so the writer stays
// unchanged.
void WireWriter::Write_uintv(std::uint32_t value) { Store_uintv(Extend(GetSize_uintv(value)), value); }

}  // namespace corvane
