#include <set>

#include "protocol/generator/Emit.h"
#include "protocol/generator/Schema.h"

namespace schema {

namespace {

std::string Flag(bool value) { return value ? "true" : "false"; }

bool IsNested(const Schema& schema, const Field& field) {
  return !FindScalar(field.type) && schema.At(field.type).IsClass();
}

/// True if the field always has the same size.
bool IsPlain(const Schema& schema, const Field& field) {
  return !field.list && field.type != "String" && !IsNested(schema, field);
}

std::string EmitSize(const Schema& schema, const Type& type) {
  if (schema.MeasureOf(type.name).fixed) return "binarySize";
  std::size_t plain = 0;
  std::string text = type.base.empty() ? "" : type.base + "::GetBinarySize() + ";
  for (const Field& field : type.fields) {
    if (IsPlain(schema, field))
      plain += schema.MeasureOf(field.type).length;
    else if (field.list || field.type == "String")
      text += Fill("SizeOf(@) + ", {field.name});
    else
      text += Fill("@.@::GetBinarySize() + ", {field.name, field.type});
  }
  return text + std::to_string(plain);
}

std::string EmitWrite(const Schema& schema, const Type& type) {
  std::string text;
  if (!type.base.empty()) text += Fill("  at = @::WriteBody(at);\n", {type.base});
  for (const Field& field : type.fields)
    if (!field.list && IsNested(schema, field))
      text += Fill("  at = @.@::WriteBody(at);\n", {field.name, field.type});
    else
      text += Fill("  at = Store(at, @);\n", {field.name});
  return text;
}

/// Adjacent fields of fixed size share one size check. Moves `next` past them.
std::string EmitPlainReads(const Schema& schema, const Type& type, std::size_t& next) {
  const std::string first = std::to_string(next);
  std::size_t length = 0;
  std::string loads;
  for (; next < type.fields.size() && IsPlain(schema, type.fields[next]); ++next) {
    loads += Fill("    Load(at + @, @);\n", {std::to_string(length), type.fields[next].name});
    length += schema.MeasureOf(type.fields[next].type).length;
  }
  return Fill(R"(  if (const std::uint8_t* at = reader.Take(@)) {
@  } else {
    reader.Fail(Class, @);
  }
)",
              {std::to_string(length), loads, first});
}

std::string EmitRead(const Schema& schema, const Type& type) {
  std::string text;
  if (!type.base.empty()) text += Fill("  @::FromBinary(reader);\n", {type.base});
  for (std::size_t next = 0; next < type.fields.size();) {
    const Field& field = type.fields[next];
    if (IsPlain(schema, field)) {
      text += EmitPlainReads(schema, type, next);
      continue;
    }
    if (field.list)
      text += Fill("  Read(reader, @, \"@\");\n", {field.name, field.name});
    else if (field.type == "String")
      text += Fill("  reader.Read_String(@, \"@\");\n", {field.name, field.name});
    else
      text += Fill("  @.@::FromBinary(reader);\n", {field.name, field.type});
    ++next;
  }
  return text;
}

/// Generates one row of the table of fields.
std::string EmitField(const Schema& schema, const Type& type, const Field& field) {
  const Scalar* scalar = FindScalar(field.type);
  std::string kind = "Enum", more = Fill(", EnumNames::Of<@>()", {field.type});
  if (scalar) {
    kind = scalar->kind;
    more = "";
  } else if (IsNested(schema, field)) {
    kind = "Record";
    more = Fill(", {}, &@::Class", {field.type});
    if (field.list) more += Fill(", &RecordVector::Of<@>", {field.type});
  }
  return Fill("    {\"@\", FieldKind::@, @, @, @, offsetof(@, @)@},\n",
              {field.shownName, kind, Flag(field.list), Flag(field.secret), std::to_string(&field - &type.fields[0]),
               type.name, field.name, more});
}

std::string EmitClass(const Schema& schema, const Type& type) {
  std::string text;
  for (const Field* field : type.Shown()) text += EmitField(schema, type, *field);
  if (!text.empty()) text = Fill("static constexpr MessageField @_Fields[] = {\n@};\n", {type.name, text});

  const Measure measure = schema.MeasureOf(type.name);
  const std::string answer = AnswerOf(type);
  const auto classOf = [](const std::string& name) { return name.empty() ? "nullptr" : "&" + name + "::Class"; };
  text += Fill(R"(constinit const MessageClass @::Class = {
    "Messages.@.@", @, @, @, @, @, MessageClass::Make<@>,
    @, @, @};
const MessageClass& @::GetClass() const { return Class; }
)",
               {type.name, type.domain, type.name, std::to_string(type.id.value_or(0)), Flag(measure.fixed),
                std::to_string(measure.length), Flag(type.ClientReads()), Flag(type.RealmReads()), type.name,
                classOf(type.base), classOf(answer), type.fields.empty() ? "{}" : type.name + "_Fields", type.name});
  if (!measure.fixed)
    text += FillAll(R"(@::@() {}
@::@(const @&) = default;
@::@(@&&) noexcept = default;
@& @::operator=(const @&) = default;
@& @::operator=(@&&) noexcept = default;
@::~@() = default;
)",
                    type.name);
  if (HasBody(type))
    text += Fill(
        R"(std::size_t @::GetBinarySize() const { return @; }
std::uint8_t* @::WriteBody(std::uint8_t* at) const {
@  return at;
}
void @::FromBinary([[maybe_unused]] WireReader& reader) {
@}
)",
        {type.name, EmitSize(schema, type), type.name, EmitWrite(schema, type), type.name, EmitRead(schema, type)});
  return text + "\n";
}

}  // namespace

std::string EmitSource(const Schema& schema, const Domain& domain) {
  std::set<std::string> used = {domain.name};
  std::string includes, types, classes;
  for (const Type* type : domain.types) {
    if (!type->IsClass()) continue;
    for (const std::string& name : type->Uses()) used.insert(schema.At(name).domain);
    if (const std::string answer = AnswerOf(*type); !answer.empty()) used.insert(schema.At(answer).domain);
    types += EmitClass(schema, *type);
    classes += Fill("    &@::Class,\n", {type->name});
  }
  for (const std::string& name : used) includes += Fill("#include \"protocol/@.h\"\n", {name});
  return Fill(R"(// Generated from schema/@.txt: change that.
@
#include <cstddef>

#include "protocol/Codec.h"
#include "protocol/MessageClass.h"

// offsetof is only guaranteed for standard-layout types, but all supported compilers implement it for these classes.
#pragma GCC diagnostic ignored "-Winvalid-offsetof"

namespace corvane {

@extern const MessageClass* const @_Classes[] = {
@    nullptr};

}  // namespace corvane
)",
              {domain.name, includes, types, domain.name, classes});
}

std::string EmitRegistry(const Schema& schema) {
  std::string declarations, domains;
  for (const Domain& domain : schema.domains) {
    declarations += Fill("extern const MessageClass* const @_Classes[];\n", {domain.name});
    domains += Fill("    @_Classes,\n", {domain.name});
  }
  return Fill(R"(// Generated from all of schema/: change that.
#include "protocol/Domains.h"

namespace corvane {

@
static constexpr const MessageClass* const* domains[] = {
@};
const std::span<const MessageClass* const* const> Domains::All = domains;
const std::string_view Domains::Fingerprint = "@";

}  // namespace corvane
)",
              {declarations, domains, schema.fingerprint});
}

}  // namespace schema
