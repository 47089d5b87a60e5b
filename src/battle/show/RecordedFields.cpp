/*
 * Implements both directions of the field format: the writer appends JSON text piece by piece, and
 * the reader takes values from a parsed object. Ids and positions are stored as strings. The
 * writer depends on the order of calls: Open first, then the fields, then Close.
 */
#include "battle/show/RecordedFields.h"

#include <charconv>
#include <cmath>

#include "foundation/Json.h"

namespace corvane {

void RecordedWriter::Open(std::string_view classIdent) {
  out_ += "{\"classIdent\":\"";
  out_ += classIdent;
  out_ += '"';
}

// Open has already written a member, so the comma is right for every field, including the first.
std::string& RecordedWriter::Name(std::string_view name) {
  out_ += ",\"";
  out_ += name;
  return out_ += "\":";
}

void RecordedWriter::operator()(std::string_view name, bool& value) { JsonValue(value).WriteTo(Name(name)); }
void RecordedWriter::operator()(std::string_view name, std::int32_t& value) { JsonValue(value).WriteTo(Name(name)); }
void RecordedWriter::operator()(std::string_view name, float& value) { JsonValue(value).WriteTo(Name(name)); }
void RecordedWriter::operator()(std::string_view name, std::string& value) { JsonValue(value).WriteTo(Name(name)); }

void RecordedWriter::operator()(std::string_view name, QxGukey& value) {
  (Name(name) += '"') += value.ToString();
  out_ += '"';
}

// Positions become one string with three decimals: (1.5, 0, -2) is written as
// "1.500,0.000,-2.000".
void RecordedWriter::operator()(std::string_view name, engine::Vec3& value) {
  Name(name) += '"';
  for (const float part : {value.x, value.y, value.z}) {
    // The largest float needs 39 digits, a sign, a point and three decimals, so 64 characters are
    // enough.
    char buffer[64];
    // Infinity and NaN become 0, because the reader rejects them.
    const float written = std::isfinite(part) ? part : 0;
    out_.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, written, std::chars_format::fixed, 3).ptr);
    out_ += ',';
  }
  out_.back() = '"';
}

void RecordedWriter::operator()(std::string_view name, std::vector<std::int32_t>& values) {
  Name(name) += '[';
  for (const std::int32_t value : values) (out_ += std::to_string(value)) += ',';
  // An empty list has no trailing comma to replace; overwriting the last character would remove
  // the opening bracket.
  if (values.empty())
    out_ += ']';
  else
    out_.back() = ']';
}

bool RecordedReader::Has(std::string_view name) { return json_.Has(name); }
void RecordedReader::operator()(std::string_view name, bool& value) { value = json_.Get<bool>(name); }
void RecordedReader::operator()(std::string_view name, std::int32_t& value) { value = json_.Get<std::int32_t>(name); }
void RecordedReader::operator()(std::string_view name, float& value) { value = json_.Get<float>(name); }
void RecordedReader::operator()(std::string_view name, std::string& value) { value = json_.Get<std::string>(name); }

void RecordedReader::operator()(std::string_view name, QxGukey& value) {
  value = QxGukey(json_.Get<std::string>(name));
}

void RecordedReader::operator()(std::string_view name, engine::Vec3& value) {
  const auto text = json_.Get<std::string>(name);
  const char* at = text.data();
  const char* const end = at + text.size();
  for (float* part : {&value.x, &value.y, &value.z}) {
    if (part != &value.x && at != end && *at == ',') ++at;
    // from_chars skips no leading spaces, so "1, 2, 3" throws. It does accept "inf" and "nan",
    // hence the check for finite values.
    const auto read = std::from_chars(at, end, *part);
    if (read.ec != std::errc() || !std::isfinite(*part))
      throw FormatError("'" + std::string(name) + "' is not a position: '" + text + "'.");
    at = read.ptr;
  }
}

void RecordedReader::operator()(std::string_view name, std::vector<std::int32_t>& values) {
  values = json_.GetList<std::int32_t>(name);
}

}  // namespace corvane
