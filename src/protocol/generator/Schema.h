#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// The protocol as its schema files describe it; `schema/README.md` explains the words.
namespace schema {

enum class Kind { Request, Response, Push, Notice, Record, Enum, Constants };

struct Field {
  std::string name, type, defaultValue, comment;
  std::string shownName;  ///< as people and JSON see it
  bool list = false;
  bool secret = false;
};

struct Constant {
  std::string name, value, comment;  ///< the value as written; of an enum's member a number
};

struct Type {
  Kind kind;
  std::string name, domain, base, answer, comment, where;
  std::optional<int> id, size, empty;
  bool received = false, unreceived = false;
  std::vector<Field> fields;  ///< in the order of the wire
  std::vector<std::string> shown;
  std::vector<Constant> constants;

  bool IsClass() const { return kind < Kind::Enum; }
  /// Which side must be able to read it.
  bool ClientReads() const;
  bool RealmReads() const { return kind == Kind::Request || kind == Kind::Notice; }
  /// The base and the types of the fields, as far as the schema describes them.
  std::vector<std::string> Uses() const;
  /// The fields in the order for people.
  std::vector<const Field*> Shown() const;
};

/// Whether the class has a form of its own on the wire, and not just that of its base.
inline bool HasBody(const Type& type) { return !type.fields.empty() || type.base.empty(); }

struct Domain {
  std::string name, comment;
  std::vector<const Type*> types;  ///< what is used stands before what uses it
};

/// What the length of a value on the wire is known to be.
struct Measure {
  bool fixed;          ///< always as long, whatever it holds
  std::size_t length;  ///< of a fresh one, the shortest there is
};

/// A type that the language has by itself.
struct Scalar {
  const char* name;
  const char* cpp;
  const char* kind;  ///< in the description of a field
  Measure measure;
  bool isNumber;  ///< holds anything until something is put in
};
const Scalar* FindScalar(const std::string& name);

struct Schema {
  std::map<std::string, Type> types;
  std::vector<Domain> domains;
  std::string fingerprint;  ///< changes with every word but the comments

  const Type& At(const std::string& name) const { return types.at(name); }
  Measure MeasureOf(const std::string& name) const;
};

/// The class that answers a request; empty when none does.
std::string AnswerOf(const Type& request);

/// Reads and checks all files of a folder; throws std::runtime_error with everything that is wrong.
Schema Read(const std::filesystem::path& folder);

}  // namespace schema
