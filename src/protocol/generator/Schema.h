#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// The protocol as described by the schema files. `schema/README.md` explains their syntax.
namespace schema {

enum class Kind { Request, Response, Push, Notice, Record, Enum, Constants };

struct Field {
  std::string name, type, defaultValue, comment;
  std::string shownName;  ///< the name in JSON and debug texts
  bool list = false;
  bool secret = false;
};

struct Constant {
  std::string name, value, comment;  ///< the value as written; a number for members of enums
};

struct Type {
  Kind kind;
  std::string name, domain, base, answer, comment, where;
  std::optional<int> id, size, empty;
  bool received = false, unreceived = false;
  std::vector<Field> fields;  ///< in the order of the binary format
  std::vector<std::string> shown;
  std::vector<Constant> constants;

  bool IsClass() const { return kind < Kind::Enum; }
  /// True if this side must be able to decode the class.
  bool ClientReads() const;
  bool RealmReads() const { return kind == Kind::Request || kind == Kind::Notice; }
  /// Returns the names of the base and of the field types that the schema defines.
  std::vector<std::string> Uses() const;
  /// Returns the fields in display order.
  std::vector<const Field*> Shown() const;
};

/// False if the class adds no fields to its base.
inline bool HasBody(const Type& type) { return !type.fields.empty() || type.base.empty(); }

struct Domain {
  std::string name, comment;
  std::vector<const Type*> types;  ///< sorted so that types come before their users
};

/// The known size of a value in the binary format.
struct Measure {
  bool fixed;          ///< true if all values have this size
  std::size_t length;  ///< smallest size, which is that of a default value
};

/// A built-in type.
struct Scalar {
  const char* name;
  const char* cpp;
  const char* kind;  ///< its name in the description of a field
  Measure measure;
  bool isNumber;  ///< needs an initial value
};
const Scalar* FindScalar(const std::string& name);

struct Schema {
  std::map<std::string, Type> types;
  std::vector<Domain> domains;
  std::string fingerprint;  ///< changes with every word except comments

  const Type& At(const std::string& name) const { return types.at(name); }
  Measure MeasureOf(const std::string& name) const;
};

/// Returns the name of the response class, or an empty text.
std::string AnswerOf(const Type& request);

/// Reads and checks all files of a folder. Throws std::runtime_error with all errors.
Schema Read(const std::filesystem::path& folder);

}  // namespace schema
