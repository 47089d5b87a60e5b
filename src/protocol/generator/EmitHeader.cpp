#include <set>
#include <string>

#include "protocol/generator/Emit.h"
#include "protocol/generator/Schema.h"

namespace schema {

namespace {

std::string Behind(const std::string& comment) { return comment.empty() ? "\n" : "  ///< " + comment + "\n"; }
std::string Above(const std::string& comment) { return comment.empty() ? "" : "/// " + comment + "\n"; }

std::string CppType(const Field& field) {
  const Scalar* scalar = FindScalar(field.type);
  const std::string type = scalar ? scalar->cpp : field.type;
  return field.list ? "std::vector<" + type + ">" : type;
}

std::string Initializer(const Schema& schema, const Field& field) {
  if (!field.defaultValue.empty()) return " = " + field.defaultValue;
  if (field.list || field.type == "String" || field.type == "QxGukey" || field.type == "QxDate") return "";
  if (field.type == "boolean") return " = false";
  if (FindScalar(field.type)) return " = 0";
  return schema.At(field.type).kind == Kind::Enum ? "{}" : "";
}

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
  return "  static constexpr " + type + " " + constant.name + " = " + value + ";" + Behind(constant.comment);
}

std::string EmitEnum(const Type& type) {
  std::string text = Above(type.comment) + "enum class " + type.name + " : std::uint8_t {\n";
  std::string names;
  for (const Constant& member : type.constants) {
    text += "  " + member.name + " = " + member.value + "," + Behind(member.comment);
    names += "    {" + type.name + "::" + member.name + ", \"" + member.name + "\"},\n";
  }
  const std::string table = type.name + "_Names";
  return text + "};\ninline constexpr std::pair<" + type.name + ", std::string_view> " + table + "[] = {\n" + names +
         "};\nconstexpr const auto& NamesOf(" + type.name + ") { return " + table + "; }\n\n";
}

std::string EmitConstants(const Type& type) {
  std::string text = Above(type.comment) + "struct " + type.name + " {\n";
  for (const Constant& constant : type.constants) text += EmitConstant(constant);
  return text + "};\n\n";
}

std::string EmitClass(const Schema& schema, const Type& type) {
  const Measure measure = schema.MeasureOf(type.name);
  std::string text = Above(type.comment) + "class " + type.name + " : public " +
                     (type.base.empty() ? "QxNetMessageBase" : type.base) + " {\n public:\n";
  if (type.id) text += "  static constexpr std::uint16_t messageId = " + std::to_string(*type.id) + ";\n";
  text += std::string("  static constexpr bool fixedSize = ") + (measure.fixed ? "true" : "false") + ";\n";
  if (measure.fixed) text += "  static constexpr std::size_t binarySize = " + std::to_string(measure.length) + ";\n";
  if (const std::string answer = AnswerOf(type); !answer.empty()) text += "  using Response = class " + answer + ";\n";
  for (const Constant& constant : type.constants) text += EmitConstant(constant);
  text += "\n";
  for (const Field& field : type.fields)
    text += "  " + CppType(field) + " " + field.name + Initializer(schema, field) + ";" + Behind(field.comment);
  text += type.fields.empty() ? "" : "\n  " + type.name + "() {}\n";
  text += "  static const MessageClass Class;\n  const MessageClass& GetClass() const override;\n";
  if (!type.fields.empty() || type.base.empty())
    text +=
        "  std::size_t GetBinarySize() const override;\n"
        "  void FromBinary(WireReader& reader) override;\n"
        "  std::uint8_t* WriteBody(std::uint8_t* at) const override;\n";
  return text + "};\n\n";
}

}  // namespace

std::string EmitHeader(const Schema& schema, const Domain& domain) {
  std::set<std::string> needed;
  for (const Type* type : domain.types) {
    if (!type->base.empty()) needed.insert(schema.At(type->base).domain);
    for (const Field& field : type->fields)
      if (!FindScalar(field.type)) needed.insert(schema.At(field.type).domain);
  }
  needed.erase(domain.name);

  std::string text = "// Generated from schema/" + domain.name + ".txt: change that.\n// " + domain.comment +
                     "\n#pragma once\n\n#include \"protocol/Generated.h\"\n";
  for (const std::string& name : needed) text += "#include \"protocol/" + name + ".h\"\n";
  text += "\nnamespace corvane {\n\n";
  for (const Type* type : domain.types)
    text += type->kind == Kind::Enum ? EmitEnum(*type)
            : type->IsClass()        ? EmitClass(schema, *type)
                                     : EmitConstants(*type);
  return text + "}  // namespace corvane\n";
}

}  // namespace schema
