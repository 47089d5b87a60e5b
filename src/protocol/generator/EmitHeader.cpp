#include <set>
#include <stdexcept>

#include "protocol/generator/Emit.h"
#include "protocol/generator/Schema.h"

namespace schema {

namespace {

std::string Above(const std::string& comment) { return comment.empty() ? "" : Fill("/// @\n", {comment}); }
std::string Behind(const std::string& comment) { return comment.empty() ? "\n" : Fill("  ///< @\n", {comment}); }

std::string EmitConstant(const Constant& constant) {
  std::string type = "std::int32_t", value = constant.value;
  if (value[0] == '"') {
    type = "std::string_view";
    for (std::size_t at = 0; (at = value.find('\\', at)) != std::string::npos; at += 2) value.insert(at, "\\");
  } else if (value.ends_with("u8")) {
    type = "std::uint8_t";
    value.resize(value.size() - 2);
  } else if (value.find('.') != std::string::npos) {
    type = "float";
    value += "f";
  }
  return Fill("  static constexpr @ @ = @;", {type, constant.name, value}) + Behind(constant.comment);
}

std::string EmitConstants(const Type& type) {
  std::string text = Above(type.comment) + Fill("struct @ {\n", {type.name});
  for (const Constant& constant : type.constants) text += EmitConstant(constant);
  return text + "};\n\n";
}

std::string EmitEnum(const Type& type) {
  std::string members, names;
  for (const Constant& member : type.constants) {
    members += Fill("  @ = @,", {member.name, member.value}) + Behind(member.comment);
    names += Fill("    {@::@, \"@\"},\n", {type.name, member.name, member.name});
  }
  return Above(type.comment) + Fill(R"(enum class @ : std::uint8_t {
@};
inline constexpr std::pair<@, std::string_view> @_Names[] = {
@};
constexpr const auto& NamesOf(@) { return @_Names; }

)",
                                    {type.name, members, type.name, type.name, names, type.name, type.name});
}

std::string EmitField(const Schema& schema, const Field& field) {
  const Scalar* scalar = FindScalar(field.type);
  const std::string type = scalar ? scalar->cpp : field.type;
  std::string start;
  if (!field.defaultValue.empty())
    start = " = " + field.defaultValue;
  else if (!field.list && (scalar ? scalar->isNumber : schema.At(field.type).kind == Kind::Enum))
    start = "{}";
  return Fill(field.list ? "  std::vector<@> @@;" : "  @ @@;", {type, field.name, start}) + Behind(field.comment);
}

std::string EmitClass(const Schema& schema, const Type& type) {
  const Measure measure = schema.MeasureOf(type.name);
  std::string text = Above(type.comment) + Fill("class @ : public @ {\n public:\n",
                                                {type.name, type.base.empty() ? "QxNetMessageBase" : type.base});
  if (type.id) text += Fill("  static constexpr std::uint16_t messageId = @;\n", {std::to_string(*type.id)});
  text += Fill("  static constexpr bool fixedSize = @;\n", {measure.fixed ? "true" : "false"});
  if (measure.fixed) text += Fill("  static constexpr std::size_t binarySize = @;\n", {std::to_string(measure.length)});
  if (const std::string answer = AnswerOf(type); !answer.empty())
    text += Fill("  using Response = class @;\n", {answer});
  for (const Constant& constant : type.constants) text += EmitConstant(constant);
  text += "\n";
  for (const Field& field : type.fields) text += EmitField(schema, field);

  // An explicit constructor, because a defaulted one would first fill lists of records with zeros. Functions that copy
  // and free lists are in the source file, so that they are compiled only once.
  if (!measure.fixed)
    text += FillAll(R"(
  @();
  @(const @&);
  @(@&&) noexcept;
  @& operator=(const @&);
  @& operator=(@&&) noexcept;
  ~@() override;
)",
                    type.name);
  else if (!type.fields.empty())
    text += Fill("\n  @() {}\n", {type.name});
  text += "  static const MessageClass Class;\n  const MessageClass& GetClass() const override;\n";
  if (HasBody(type))
    text +=
        "  std::size_t GetBinarySize() const override;\n"
        "  void FromBinary(WireReader& reader) override;\n"
        "  std::uint8_t* WriteBody(std::uint8_t* at) const override;\n";
  return text + "};\n\n";
}

}  // namespace

std::string Fill(std::string_view form, std::initializer_list<std::string_view> parts) {
  std::string text;
  for (const std::string_view part : parts) {
    const std::size_t place = form.find('@');
    if (place == std::string_view::npos) throw std::logic_error("No offset known for " + std::string(part));
    text.append(form.substr(0, place)).append(part);
    form.remove_prefix(place + 1);
  }
  return text.append(form);
}

std::string FillAll(std::string_view form, std::string_view part) {
  std::string text;
  for (const char letter : form)
    if (letter == '@')
      text += part;
    else
      text += letter;
  return text;
}

std::string EmitHeader(const Schema& schema, const Domain& domain) {
  std::set<std::string> used, named;
  std::string includes, names, types;
  for (const Type* type : domain.types) {
    if (!type->base.empty()) used.insert(schema.At(type->base).domain);
    for (const Field& field : type->fields) {
      if (FindScalar(field.type)) continue;
      // Lists of records of another domain need only a forward declaration here.
      const Type& its = schema.At(field.type);
      if (field.list && its.IsClass())
        named.insert(its.name);
      else
        used.insert(its.domain);
    }
    types += type->kind == Kind::Enum ? EmitEnum(*type)
             : type->IsClass()        ? EmitClass(schema, *type)
                                      : EmitConstants(*type);
  }
  used.insert(domain.name);
  for (const std::string& name : named)
    if (!used.contains(schema.At(name).domain)) names += Fill("class @;\n", {name});
  used.erase(domain.name);
  for (const std::string& name : used) includes += Fill("#include \"protocol/@.h\"\n", {name});
  return Fill(R"(// Generated from schema/@.txt: change that.
// @
#pragma once

#include "protocol/Generated.h"
@
namespace corvane {

@
@}  // namespace corvane
)",
              {domain.name, domain.comment, includes, names, types});
}

}  // namespace schema
