#include "gamedata/Fields.h"

#include "foundation/Errors.h"
#include "foundation/TextTools.h"
#include "foundation/TypeName.h"

namespace corvane {
namespace {

void Append(std::string& text, std::string_view piece) {
  if (!text.empty()) text += ',';
  text += piece;
}

}  // namespace

const RuleKinds::Row& RuleKinds::Of(const Rule& rule, bool inXml) const {
  for (const Row& row : rows_)
    if (*row.type == typeid(rule) && (inXml ? !row.element.empty() : row.id >= 0)) return row;
  throw KeyError(ClassName(typeid(rule)) + " is not allowed in this list.");
}

void Fields::operator()(const FieldName& name, engine::Vec3& value) {
  if (!Open(name, Shape::Record, true)) return;
  (*this)("x", value.x);
  (*this)("y", value.y);
  (*this)("z", value.z);
  Close();
}

void Fields::operator()(const FieldName& name, std::vector<std::string>& values) {
  std::string text;
  for (const std::string& value : values) Append(text, value);
  Value(name, text);
  values.clear();
  for (const std::string_view piece : Split(text, ',')) values.emplace_back(piece);
}

void Fields::Value(const FieldName& name, std::vector<std::int32_t>& values, Members members) {
  std::string text;
  for (const std::int32_t value : values)
    for (const auto& [number, member] : members)
      if (number == value) Append(text, member);
  Value(name, text);
  values.clear();
  for (const std::string_view piece : Split(text, ',')) {
    const auto member = std::ranges::find(members, piece, &Members::value_type::second);
    if (member == members.end())
      throw FormatError("'" + std::string(piece) + "' in '" + std::string(name.xml) + "' is not a valid name.");
    values.push_back(member->first);
  }
}

}  // namespace corvane
