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

/// Walks the fields of what recorded battles hold, to write or to read them: one description serves both. What stands
/// behind `Has` keeps its value when the recording lacks it; all else must be there.
class RecordedFields {
 public:
  virtual ~RecordedFields() = default;

  virtual bool Has(std::string_view name) = 0;
  virtual void operator()(std::string_view name, bool& value) = 0;
  virtual void operator()(std::string_view name, std::int32_t& value) = 0;
  virtual void operator()(std::string_view name, float& value) = 0;
  virtual void operator()(std::string_view name, std::string& value) = 0;
  virtual void operator()(std::string_view name, QxGukey& value) = 0;
  virtual void operator()(std::string_view name, engine::Vec3& value) = 0;
  virtual void operator()(std::string_view name, std::vector<std::int32_t>& values) = 0;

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
    if (Has(name)) (*this)(name, value, names...);
  }
};

/// Writes them as members of a JSON object, straight into the text.
class RecordedWriter final : public RecordedFields {
 public:
  explicit RecordedWriter(std::string& out) : out_(out) {}

  /// Begins an object with the name of its class; `Close` ends it.
  void Open(std::string_view classIdent);
  void Close() { out_ += '}'; }
  std::string& Name(std::string_view name);  ///< the value is to follow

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

/// Throws Error for what is missing or malformed.
class RecordedReader final : public RecordedFields {
 public:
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
