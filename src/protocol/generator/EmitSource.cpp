#include <set>
#include <string>

#include "protocol/generator/Emit.h"
#include "protocol/generator/Schema.h"

namespace schema {

namespace {

std::string Quoted(const std::string& text) { return "\"" + text + "\""; }
std::string Flag(bool value) { return value ? "true" : "false"; }

bool IsNested(const Schema& schema, const Field& field) {
  return !FindScalar(field.type) && schema.At(field.type).IsClass();
}

/// Whether the field stands at a known distance from the one before it.
bool IsPlain(const Schema& schema, const Field& field) {
  return !field.list && field.type != "String" && !IsNested(schema, field);
}

std::string EmitSize(const Schema& schema, const Type& type) {
  if (schema.MeasureOf(type.name).fixed) return "binarySize";
  std::size_t plain = 0;
  std::string text;
  for (const Field& field : type.fields) {
    if (IsPlain(schema, field))
      plain += schema.MeasureOf(field.type).length;
    else if (field.list || field.type == "String")
      text += " + SizeOf(" + field.name + ")";
    else
      text += " + " + field.name + "." + field.type + "::GetBinarySize()";
  }
  return (type.base.empty() ? "" : type.base + "::GetBinarySize() + ") + std::to_string(plain) + text;
}

std::string EmitWrite(const Schema& schema, const Type& type) {
  std::string text;
  if (!type.base.empty()) text += "  at = " + type.base + "::WriteBody(at);\n";
  for (const Field& field : type.fields)
    text += !field.list && IsNested(schema, field) ? "  at = " + field.name + "." + field.type + "::WriteBody(at);\n"
                                                   : "  at = Store(at, " + field.name + ");\n";
  return text + "  return at;\n";
}

std::string EmitRead(const Schema& schema, const Type& type) {
  std::string text;
  if (!type.base.empty()) text += "  " + type.base + "::FromBinary(reader);\n";
  for (std::size_t i = 0; i < type.fields.size(); ++i) {
    const Field& field = type.fields[i];
    if (!IsPlain(schema, field)) {
      text += field.list               ? "  Read(reader, " + field.name + ", " + Quoted(field.name) + ");\n"
              : field.type == "String" ? "  reader.Read_String(" + field.name + ", " + Quoted(field.name) + ");\n"
                                       : "  " + field.name + "." + field.type + "::FromBinary(reader);\n";
      continue;
    }
    // Neighbours of known length are checked at once.
    const std::size_t first = i;
    std::size_t length = 0;
    std::string loads;
    for (; i < type.fields.size() && IsPlain(schema, type.fields[i]); ++i) {
      loads += "    Load(at + " + std::to_string(length) + ", " + type.fields[i].name + ");\n";
      length += schema.MeasureOf(type.fields[i].type).length;
    }
    --i;
    text += "  if (const std::uint8_t* at = reader.Take(" + std::to_string(length) + ")) {\n" + loads +
            "  } else {\n    reader.Fail(Class, " + std::to_string(first) + ");\n  }\n";
  }
  return text;
}

std::string KindOf(const Schema& schema, const Field& field) {
  static const std::map<std::string, std::string> kinds = {
      {"boolean", "Boolean"}, {"int8", "Int8"},     {"uint8", "UInt8"},  {"int16", "Int16"},   {"uint16", "UInt16"},
      {"int32", "Int32"},     {"uint32", "UInt32"}, {"int64", "Int64"},  {"uint64", "UInt64"}, {"float", "Float"},
      {"QxGukey", "Gukey"},   {"QxDate", "Date"},   {"String", "String"}};
  const auto found = kinds.find(field.type);
  return "FieldKind::" + (found != kinds.end() ? found->second : IsNested(schema, field) ? "Record" : "Enum");
}

std::string EmitField(const Schema& schema, const Type& type, std::size_t order) {
  const Field& field = type.fields[order];
  std::string text = "    {" + Quoted(field.shownName) + ", " + KindOf(schema, field) + ", " + Flag(field.list) + ", " +
                     Flag(field.secret) + ", " + std::to_string(order) + ", offsetof(" + type.name + ", " + field.name +
                     ")";
  if (IsNested(schema, field))
    text += ", {}, &" + field.type + "::Class" + (field.list ? ", &RecordVector::Of<" + field.type + ">" : "");
  else if (!FindScalar(field.type))
    text += ", EnumNames::Of<" + field.type + ">()";
  return text + "},\n";
}

std::string EmitDescription(const Schema& schema, const Type& type) {
  std::string fields = "{}", text;
  if (!type.fields.empty()) {
    fields = type.name + "_Fields";
    text = "static constexpr MessageField " + fields + "[] = {\n";
    const auto place = [&](const std::string& name) {
      std::size_t at = 0;
      while (type.fields[at].name != name) ++at;
      return at;
    };
    for (std::size_t i = 0; i < type.fields.size(); ++i)
      text += EmitField(schema, type, type.shown.empty() ? i : place(type.shown[i]));
    text += "};\n";
  }
  const Measure measure = schema.MeasureOf(type.name);
  const bool client = ((type.kind == Kind::Response || type.kind == Kind::Push) && !type.unreceived) || type.received;
  const bool realm = type.kind == Kind::Request || type.kind == Kind::Notice;
  const std::string answer = AnswerOf(type);
  return text + "constinit const MessageClass " + type.name + "::Class = {" +
         Quoted("Messages." + type.domain + "." + type.name) + ", " + std::to_string(type.id.value_or(0)) + ", " +
         Flag(measure.fixed) + ", " + std::to_string(measure.length) + ", " + Flag(client) + ", " + Flag(realm) +
         ", MessageClass::Make<" + type.name + ">, " + (type.base.empty() ? "nullptr" : "&" + type.base + "::Class") +
         ", " + (answer.empty() ? "nullptr" : "&" + answer + "::Class") + ", " + fields + "};\n";
}

std::string EmitClass(const Schema& schema, const Type& type) {
  std::string text = EmitDescription(schema, type);
  text += "const MessageClass& " + type.name + "::GetClass() const { return Class; }\n";
  if (!type.fields.empty() || type.base.empty()) {
    const std::string reader = type.fields.empty() ? "WireReader&" : "WireReader& reader";
    text += "std::size_t " + type.name + "::GetBinarySize() const { return " + EmitSize(schema, type) + "; }\n";
    text += "std::uint8_t* " + type.name + "::WriteBody(std::uint8_t* at) const {\n" + EmitWrite(schema, type) + "}\n";
    text += "void " + type.name + "::FromBinary(" + reader + ") {\n" + EmitRead(schema, type) + "}\n";
  }
  return text + "\n";
}

constexpr const char* classList = "const std::span<const MessageClass* const> ";

}  // namespace

std::string EmitSource(const Schema& schema, const Domain& domain) {
  std::set<std::string> headers = {domain.name};
  for (const Type* type : domain.types)
    if (const std::string answer = AnswerOf(*type); !answer.empty()) headers.insert(schema.At(answer).domain);

  std::string text = "// Generated from schema/" + domain.name + ".txt: change that.\n";
  for (const std::string& name : headers) text += "#include \"protocol/" + name + ".h\"\n";
  text +=
      "\n#include <cstddef>\n\n#include \"protocol/Codec.h\"\n#include \"protocol/MessageClass.h\"\n\n"
      "// The offsets of fields are only promised for plain structures, yet every compiler that builds this keeps "
      "them.\n"
      "#pragma GCC diagnostic ignored \"-Winvalid-offsetof\"\n\nnamespace corvane {\n\n";
  std::string classes;
  for (const Type* type : domain.types) {
    if (!type->IsClass()) continue;
    text += EmitClass(schema, *type);
    classes += "    &" + type->name + "::Class,\n";
  }
  if (classes.empty()) return text + "extern " + classList + domain.name + "_Classes{};\n\n}  // namespace corvane\n";
  return text + "static constexpr const MessageClass* classes[] = {\n" + classes + "};\nextern " + classList +
         domain.name + "_Classes = classes;\n\n}  // namespace corvane\n";
}

std::string EmitRegistry(const Schema& schema) {
  std::string text =
      "// Generated from all of schema/: change that.\n#include \"protocol/Domains.h\"\n\nnamespace corvane {\n\n";
  std::string all;
  for (const Domain& domain : schema.domains) {
    text += std::string("extern ") + classList + domain.name + "_Classes;\n";
    all += "    &" + domain.name + "_Classes,\n";
  }
  return text + "\nstatic constexpr const std::span<const MessageClass* const>* domains[] = {\n" + all +
         "};\nconst std::span<const std::span<const MessageClass* const>* const> Domains::All = domains;\n" +
         "const std::string_view Domains::Fingerprint = " + Quoted(schema.fingerprint) +
         ";\n\n}  // namespace corvane\n";
}

}  // namespace schema
