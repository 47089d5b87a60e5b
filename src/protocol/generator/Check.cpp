#include "protocol/generator/Check.h"

#include <algorithm>
#include <functional>
#include <set>
#include <stdexcept>

#include "protocol/generator/Schema.h"

namespace schema {

namespace {

using Names = std::set<std::string>;
using Uses = std::function<std::vector<std::string>(const std::string&)>;

/// Classes must not contain themselves, even in a list: decoding them might never end.
void RefuseRings(const std::string& name, const Uses& uses, std::vector<std::string>& path, Names& done) {
  if (done.contains(name)) return;
  const bool again = std::find(path.begin(), path.end(), name) != path.end();
  path.push_back(name);
  if (again) {
    std::string text = "contains itself:";
    for (const std::string& step : path) text += " " + step;
    throw std::runtime_error(text);
  }
  for (const std::string& used : uses(name)) RefuseRings(used, uses, path, done);
  path.pop_back();
  done.insert(name);
}

class Checker {
 public:
  explicit Checker(const Schema& schema) : schema_(schema) {}

  void Run() {
    for (const auto& [name, type] : schema_.types)
      for (const std::string& used : type.Uses()) NeedType(type, used);
    Finish();
    const Uses uses = [&](const std::string& name) { return schema_.At(name).Uses(); };
    const Uses needs = [&](const std::string& domain) {
      Names result;
      for (const auto& [name, type] : schema_.types)
        if (type.domain == domain)
          for (const std::string& used : type.Uses()) result.insert(schema_.At(used).domain);
      result.erase(domain);
      return std::vector(result.begin(), result.end());
    };
    std::vector<std::string> path;
    Names types, domains;
    for (const auto& [name, type] : schema_.types) RefuseRings(name, uses, path, types);
    for (const Domain& domain : schema_.domains) RefuseRings(domain.name, needs, path, domains);
    for (const auto& [name, type] : schema_.types) CheckType(type);
    Finish();
  }

 private:
  void Say(const Type& type, const std::string& text) { errors_ += type.where + ": " + type.name + ": " + text + "\n"; }

  void Finish() {
    if (!errors_.empty()) throw std::runtime_error(errors_);
  }

  void NeedType(const Type& type, const std::string& name) {
    const auto found = schema_.types.find(name);
    if (found == schema_.types.end() || found->second.kind == Kind::Constants) Say(type, "unknown type " + name);
  }

  bool DerivesFrom(const Type& type, const std::string& base) const {
    return !type.base.empty() && (type.base == base || DerivesFrom(schema_.At(type.base), base));
  }

  void CheckType(const Type& type) {
    if (type.id && !ids_.insert(*type.id).second) Say(type, "another message has the same id");
    if (type.IsClass() && type.kind != Kind::Record && !type.id) Say(type, "a message needs an id");

    Names names, own;
    std::vector<std::string> wire;
    for (const Constant& constant : type.constants)
      if (!names.insert(constant.name).second) Say(type, constant.name + " is there twice");
    for (const Field& field : type.fields) {
      if (!names.insert(field.name).second) Say(type, field.name + " is there twice");
      own.insert(field.name);
      wire.push_back(field.name);
      CheckField(type, field);
    }
    for (const Type* base = &type; !base->base.empty();) {
      base = &schema_.At(base->base);
      for (const Field& field : base->fields)
        if (names.contains(field.name)) Say(type, field.name + " is also in its base: rename it and add \"as\"");
    }
    if (!type.shown.empty() &&
        (Names(type.shown.begin(), type.shown.end()) != own || type.shown.size() != own.size() || type.shown == wire))
      Say(type, "\"shown\" must name each own field once, in another order");

    if (type.kind == Kind::Enum) CheckMembers(type);
    if (type.IsClass()) CheckSize(type);
    const std::string answer = AnswerOf(type);
    if (!answer.empty() && !(schema_.types.contains(answer) && DerivesFrom(schema_.At(answer), "QxServerResponse")))
      Say(type, "no answer called " + answer);
  }

  void CheckField(const Type& type, const Field& field) {
    if (field.list && (field.type == "boolean" || (!FindScalar(field.type) && !schema_.At(field.type).IsClass())))
      Say(type, field.name + ": lists cannot contain " + field.type);
    // The decoder checks the size of a list against the remaining bytes, so elements must not be empty.
    if (field.list && schema_.MeasureOf(field.type).length == 0) Say(type, field.name + ": a list of nothing");
  }

  void CheckMembers(const Type& type) {
    std::set<int> values;
    for (const Constant& member : type.constants) {
      const int value = std::stoi(member.value);
      if (value > 255 || !values.insert(value).second) Say(type, member.name + ": values must differ and fit a byte");
    }
  }

  void CheckSize(const Type& type) {
    const Measure measure = schema_.MeasureOf(type.name);
    const std::optional<int>& told = type.size ? type.size : type.empty;
    if (told && (measure.fixed != type.size.has_value() || measure.length != static_cast<std::size_t>(*told)))
      Say(type, std::string(measure.fixed ? "size" : "empty") + " should be " + std::to_string(measure.length));
  }

  const Schema& schema_;
  std::set<int> ids_;
  std::string errors_;
};

}  // namespace

void Check(const Schema& schema) { Checker(schema).Run(); }

}  // namespace schema
