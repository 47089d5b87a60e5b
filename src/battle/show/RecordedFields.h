/*
 * Lets a type describe its fields once and uses that description both to write them as JSON and to
 * read them back. A describing function calls the object it gets with the name of each field and a
 * reference to its value. RecordedWriter then appends the value to a text, whereas RecordedReader
 * assigns it from a JSON object.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "foundation/EnumTable.h"
#include "foundation/QxGukey.h"

namespace corvane {

class JsonObject;

/// Reads or writes the fields of recorded battles with the same description. Fields described with `Optional` keep
/// their value if they are missing. All others are required.
class RecordedFields {
 public:
  virtual ~RecordedFields() = default;

  virtual bool Has(std::string_view name) = 0;
  // The values are mutable references because the reader assigns them; the writer only reads them.
  virtual void operator()(std::string_view name, bool& value) = 0;
  virtual void operator()(std::string_view name, std::int32_t& value) = 0;
  virtual void operator()(std::string_view name, float& value) = 0;
  virtual void operator()(std::string_view name, std::string& value) = 0;
  virtual void operator()(std::string_view name, QxGukey& value) = 0;
  virtual void operator()(std::string_view name, engine::Vec3& value) = 0;
  virtual void operator()(std::string_view name, std::vector<std::int32_t>& values) = 0;

  // Enums are stored as text through the string overload. The writer outputs the current name, so
  // looking it up again leaves the value as it is. The reader replaces the text with the stored
  // one; a name that is not in the table throws and leaves `value` unchanged.
  template <class E, class Names>
  void operator()(std::string_view name, E& value, const Names& names) {
    std::string text(convertToString(value, names));
    (*this)(name, text);
    const auto member = FindEnum(text, names);
    if (!member) throw FormatError("'" + std::string(name) + "' cannot be '" + text + "'.");
    value = *member;
  }
  template <class T, class... Names>
  void Optional(std::string_view name, T& value, const Names&... names) {
    // `names` is the table of an enum; for other types it is empty and a two-argument overload is
    // called.
    if (Has(name)) (*this)(name, value, names...);
  }
};

/// Writes the fields directly as JSON text.
class RecordedWriter final : public RecordedFields {
 public:
  // `out` must outlive the writer, which appends to it and does not clear it.
  explicit RecordedWriter(std::string& out) : out_(out) {}

  /// Starts an object with its class name. `Close` ends it.
  void Open(std::string_view classIdent);
  void Close() { out_ += '}'; }
  std::string& Name(std::string_view name);  ///< the value must follow

  // Makes Optional write every field, including those with default values.
  bool Has(std::string_view) override { return true; }
  void operator()(std::string_view name, bool& value) override;
  void operator()(std::string_view name, std::int32_t& value) override;
  void operator()(std::string_view name, float& value) override;
  void operator()(std::string_view name, std::string& value) override;
  void operator()(std::string_view name, QxGukey& value) override;
  void operator()(std::string_view name, engine::Vec3& value) override;
  void operator()(std::string_view name, std::vector<std::int32_t>& values) override;
  using RecordedFields::operator();

 private:
  std::string& out_;
};

/// Throws Error for invalid data.
class RecordedReader final : public RecordedFields {
 public:
  // `json` is not copied and must outlive the reader.
  explicit RecordedReader(const JsonObject& json) : json_(json) {}

  bool Has(std::string_view name) override;
  void operator()(std::string_view name, bool& value) override;
  void operator()(std::string_view name, std::int32_t& value) override;
  void operator()(std::string_view name, float& value) override;
  void operator()(std::string_view name, std::string& value) override;
  void operator()(std::string_view name, QxGukey& value) override;
  void operator()(std::string_view name, engine::Vec3& value) override;
  void operator()(std::string_view name, std::vector<std::int32_t>& values) override;
  using RecordedFields::operator();

 private:
  const JsonObject& json_;
};

}  // namespace corvane
