#include "protocol/generator/Schema.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <set>
#include <stdexcept>

#include "protocol/generator/Check.h"
#include "protocol/generator/Tokens.h"

namespace schema {

namespace {

constexpr Scalar scalars[] = {
    {"boolean", "bool", "Boolean", {true, 1}, true},
    {"int8", "std::int8_t", "Int8", {true, 1}, true},
    {"uint8", "std::uint8_t", "UInt8", {true, 1}, true},
    {"int16", "std::int16_t", "Int16", {true, 2}, true},
    {"uint16", "std::uint16_t", "UInt16", {true, 2}, true},
    {"int32", "std::int32_t", "Int32", {true, 4}, true},
    {"uint32", "std::uint32_t", "UInt32", {true, 4}, true},
    {"int64", "std::int64_t", "Int64", {true, 8}, true},
    {"uint64", "std::uint64_t", "UInt64", {true, 8}, true},
    {"float", "float", "Float", {true, 4}, true},
    {"QxGukey", "QxGukey", "Gukey", {true, 16}, false},
    {"QxDate", "DateTime", "Date", {false, 4}, false},  // always 4 bytes, but peers treat it as variable
    {"String", "std::string", "String", {false, 1}, false},
};

constexpr const char* kinds[] = {"request", "response", "push", "notice", "record", "enum", "constants"};

void ReadFields(Tokens& tokens, Type& type) {
  while (!tokens.Has("}")) {
    const std::string name = tokens.Name();
    if (name == "shown") {
      while (tokens.Peek() != "}") type.shown.push_back(tokens.Name());
    } else if (tokens.Has("=")) {
      type.constants.push_back({name, tokens.Value(), tokens.CommentBehind()});
    } else {
      Field field;
      field.name = field.shownName = name;
      field.type = tokens.Name();
      field.list = tokens.Has("[]");
      field.secret = tokens.Has("secret");
      if (tokens.Has("=")) field.defaultValue = tokens.Value();
      if (tokens.Has("as")) field.shownName = tokens.Name();
      field.comment = tokens.CommentBehind();
      type.fields.push_back(field);
    }
  }
}

void ReadMembers(Tokens& tokens, Type& type) {
  int next = 0;
  while (!tokens.Has("}")) {
    const std::string name = tokens.Name();
    const int value = tokens.Has("=") ? tokens.Number() : next;
    type.constants.push_back({name, std::to_string(value), tokens.CommentBehind()});
    next = value + 1;
  }
}

Type ReadType(Tokens& tokens, const std::string& domain) {
  Type type;
  type.domain = domain;
  type.comment = tokens.CommentAbove();
  type.where = tokens.Where();
  const std::string kind = tokens.Name();
  const auto* found = std::find(std::begin(kinds), std::end(kinds), kind);
  if (found == std::end(kinds)) tokens.Fail("a kind of class, \"enum\" or \"constants\"", kind);
  type.kind = static_cast<Kind>(found - kinds);
  type.name = tokens.Name();
  if (type.IsClass()) {
    if (tokens.IsNumber()) type.id = tokens.Number();
    if (tokens.Has(":"))
      type.base = tokens.Name();
    else if (type.kind == Kind::Request)
      type.base = "QxServerRequest";
    else if (type.kind == Kind::Response)
      type.base = "QxServerResponse";
    for (;;) {
      if (tokens.Has("received"))
        type.received = true;
      else if (tokens.Has("unreceived"))
        type.unreceived = true;
      else if (tokens.Has("size"))
        type.size = tokens.Number();
      else if (tokens.Has("empty"))
        type.empty = tokens.Number();
      else
        break;
    }
    if (tokens.Has("->")) type.answer = tokens.Name();
    if (tokens.Has("{")) ReadFields(tokens, type);
  } else {
    tokens.Expect("{");
    type.kind == Kind::Enum ? ReadMembers(tokens, type) : ReadFields(tokens, type);
  }
  return type;
}

/// Places a type after the types of its domain that it uses.
void Place(const Schema& schema, const Type& type, Domain& domain, std::set<const Type*>& placed) {
  if (type.domain != domain.name || !placed.insert(&type).second) return;
  for (const std::string& name : type.Uses()) Place(schema, schema.At(name), domain, placed);
  domain.types.push_back(&type);
}

}  // namespace

const Scalar* FindScalar(const std::string& name) {
  const auto* found =
      std::find_if(std::begin(scalars), std::end(scalars), [&](const Scalar& s) { return name == s.name; });
  return found == std::end(scalars) ? nullptr : found;
}

bool Type::ClientReads() const { return received || (!unreceived && (kind == Kind::Response || kind == Kind::Push)); }

std::vector<std::string> Type::Uses() const {
  std::vector<std::string> names;
  if (!base.empty()) names.push_back(base);
  for (const Field& field : fields)
    if (!FindScalar(field.type)) names.push_back(field.type);
  return names;
}

std::vector<const Field*> Type::Shown() const {
  std::vector<const Field*> result;
  for (const Field& field : fields) result.push_back(&field);
  if (!shown.empty())
    std::sort(result.begin(), result.end(), [&](const Field* a, const Field* b) {
      return std::find(shown.begin(), shown.end(), a->name) < std::find(shown.begin(), shown.end(), b->name);
    });
  return result;
}

std::string AnswerOf(const Type& request) {
  if (request.kind != Kind::Request || request.answer == "none") return {};
  if (!request.answer.empty()) return request.answer;
  const std::string& name = request.name;
  return (name.ends_with("Request") ? name.substr(0, name.size() - 7) : name) + "Response";
}

Measure Schema::MeasureOf(const std::string& name) const {
  if (const Scalar* scalar = FindScalar(name)) return scalar->measure;
  const Type& type = At(name);
  if (type.kind == Kind::Enum) return {true, 1};
  Measure sum = type.base.empty() ? Measure{true, 0} : MeasureOf(type.base);
  for (const Field& field : type.fields) {
    const Measure part = field.list ? Measure{false, 1} : MeasureOf(field.type);
    sum = {sum.fixed && part.fixed, sum.length + part.length};
  }
  return sum;
}

Schema Read(const std::filesystem::path& folder) {
  std::set<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".txt") files.insert(entry.path());

  Schema schema;
  std::vector<std::vector<std::string>> order;
  Digest digest;
  for (const auto& file : files) {
    Tokens tokens(file, digest);
    Domain domain;
    domain.comment = tokens.CommentAbove();
    tokens.Expect("domain");
    domain.name = tokens.Name();
    if (domain.name != file.stem())
      throw std::runtime_error(file.string() + ": the file has the same name as its domain");
    order.emplace_back();
    while (!tokens.AtEnd()) {
      Type type = ReadType(tokens, domain.name);
      const auto [at, fresh] = schema.types.try_emplace(type.name, type);
      if (!fresh) throw std::runtime_error(type.where + ": " + type.name + " is also in " + at->second.where);
      order.back().push_back(type.name);
    }
    schema.domains.push_back(domain);
  }
  Check(schema);
  for (std::size_t i = 0; i < order.size(); ++i) {
    std::set<const Type*> placed;
    for (const std::string& name : order[i]) Place(schema, schema.At(name), schema.domains[i], placed);
  }
  schema.fingerprint = digest.ToString();
  return schema;
}

}  // namespace schema
