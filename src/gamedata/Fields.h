#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/Geometry.h"

// A definition is a class with initial values and one function that describes its fields. The readers and writers of
// both formats, XML and JSON records, use this description:
//
//   enum class Side { Attacker, Target };
//   constexpr std::pair<Side, std::string_view> sideNames[] = {{Side::Attacker, "attacker"}, {Side::Target, "target"}};
//   constexpr const auto& XmlNames(Side) { return sideNames; }
//
//   struct Bonus : Rule {                                  // a family of rules
//     float chance = 1;
//     void Describe(Fields& f) override { f({"proc", "chance"}, chance); }
//   };
//   struct Bonus_OnEffect : Bonus {                        // one kind of it
//     Side side = Side::Target;
//     std::vector<EffectType> effects;
//     void Describe(Fields& f) override {
//       Bonus::Describe(f);
//       f({"target_char", "side"}, side);                  // target_char="attacker"   "side": 0
//       f("effects", effects);                             // effects="stun,sleep"     "effects": "stun,sleep"
//     }
//   };
//   const Kinds<Bonus> bonusKinds = {Kind<Bonus_OnEffect>{"oneffect", 0}, Kind<Bonus_OnStat>{"onstat", 1}};
//
//   struct Skill {                                         // a record that has such rules
//     static constexpr const char* XmlRoot = "skill";
//     std::string name;
//     std::int32_t wait = 0;
//     Rules<Bonus> bonuses;
//     std::optional<std::vector<Upgrade>> upgrades;        // tells an absent list from an empty one
//     void Describe(Fields& f) {
//       f({"<name>", "Name"}, name);                       // in brackets: an element, not an attribute
//       f("wait", wait, 3);                                // 3 where a JSON record lacks it
//       f.List({"bonuses", "BonusBinders"}, bonuses, bonusKinds);
//       f.List({"upgrades", "Upgrades"}, upgrades, "upgrade");
//     }
//   };
//
// Fields that are missing in the data keep their initial value. `StoredForms.h` reads and writes such classes.

namespace corvane {

class Fields;

/// A field's names in both formats. Empty if a format does not have the field.
struct FieldName {
  constexpr FieldName(const char* both) : FieldName(both, both) { json = xml; }
  constexpr FieldName(const char* xmlName, const char* jsonName) : xml(xmlName), json(jsonName) {
    isElement = xml.starts_with('<');
    if (isElement) xml = xml.substr(1, xml.size() - 2);
  }
  std::string_view xml;
  std::string_view json;
  bool isElement;
};

/// Base of all classes that data selects by a name or number within their family.
class Rule {
 public:
  virtual ~Rule() = default;
  virtual void Describe(Fields&) {}
};

/// The name of a kind's XML element, and its "binder_type" in JSON records. Use "" or -1 if a format does not have the
/// kind.
template <std::derived_from<Rule> T>
struct Kind {
  const char* element;
  std::int32_t id = -1;
};

class RuleKinds {
 public:
  struct Row {
    std::string_view element;
    std::int32_t id;
    const std::type_info* type;
    std::shared_ptr<Rule> (*make)();
    std::shared_ptr<Rule> (*copy)(const Rule&);  ///< nested rules are shared, not copied
  };
  std::span<const Row> Rows() const { return rows_; }
  /// Finds the kind of a rule to write. Throws KeyError if it is not in the family or the format has no name for it.
  const Row& Of(const Rule& rule, bool inXml) const;

 protected:
  explicit RuleKinds(std::vector<Row> rows) : rows_(std::move(rows)) {}

 private:
  std::vector<Row> rows_;
};

/// The kinds of a family.
template <std::derived_from<Rule> Base>
class Kinds : public RuleKinds {
 public:
  template <std::derived_from<Base>... T>
  Kinds(Kind<T>... kinds)
      : RuleKinds(
            {Row{kinds.element, kinds.id, &typeid(T), []() -> std::shared_ptr<Rule> { return std::make_shared<T>(); },
                 [](const Rule& rule) -> std::shared_ptr<Rule> {
                   return std::make_shared<T>(static_cast<const T&>(rule));
                 }}...}) {}
};

/// Rules of one family. Definitions share them, and they never change.
template <class Base>
using Rules = std::vector<std::shared_ptr<const Base>>;

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
  XmlNames(value);
};

template <class T>
concept Described = requires(T record, Fields& f) {
  record.Describe(f);
};

class Fields {
 public:
  virtual ~Fields() = default;

  void operator()(const FieldName& name, bool& value) { Value(name, value); }
  void operator()(const FieldName& name, std::int32_t& value) { Value(name, value); }
  void operator()(const FieldName& name, float& value) { Value(name, value); }
  void operator()(const FieldName& name, std::string& value) { Value(name, value); }
  void operator()(const FieldName& name, engine::Vec3& value);
  /// The data separates the texts with commas.
  void operator()(const FieldName& name, std::vector<std::string>& values);

  template <NamedEnum E>
  void operator()(const FieldName& name, E& value) {
    auto number = static_cast<std::int32_t>(value);
    Value(name, number, members<E>);
    value = static_cast<E>(number);
  }
  template <NamedEnum E>
  void operator()(const FieldName& name, std::vector<E>& values) {
    std::vector<std::int32_t> numbers;
    for (const E value : values) numbers.push_back(static_cast<std::int32_t>(value));
    Value(name, numbers, members<E>);
    values.clear();
    for (const std::int32_t number : numbers) values.push_back(static_cast<E>(number));
  }

  /// A nested record.
  template <Described T>
  void operator()(const FieldName& name, T& record) {
    if (!Open(name, Shape::Record, true)) return;
    record.Describe(*this);
    Close();
  }
  template <Described T>
  void operator()(const FieldName& name, std::optional<T>& record) {
    if (!Open(name, Shape::Record, record.has_value())) return;
    (record ? *record : record.emplace()).Describe(*this);
    Close();
  }

  /// `absentInJson` is the value if a JSON record lacks the field and the initial value is wrong.
  template <class T>
  void operator()(const FieldName& name, T& value, const std::type_identity_t<T>& absentInJson) {
    if (readsJson_) value = absentInJson;
    (*this)(name, value);
  }

  /// An ordered list. `items` is the element name of records, or the kinds of rules.
  template <class T, class Items>
  void List(const FieldName& name, std::vector<T>& values, const Items& items) {
    if (Open(name, Shape::List, true)) Walk(values, items);
  }
  template <class T, class Items>
  void List(const FieldName& name, std::optional<std::vector<T>>& values, const Items& items) {
    if (Open(name, Shape::List, values.has_value())) Walk(values ? *values : values.emplace(), items);
  }

 protected:
  enum class Shape { Record, List };
  using Members = std::span<const std::pair<std::int32_t, std::string_view>>;

  explicit Fields(bool readsJson = false) : readsJson_(readsJson) {}

  // Readers change the value if the data contains the field. Writers never change it.
  virtual void Value(const FieldName& name, bool& value) = 0;
  virtual void Value(const FieldName& name, std::int32_t& value) = 0;
  virtual void Value(const FieldName& name, float& value) = 0;
  virtual void Value(const FieldName& name, std::string& value) = 0;
  virtual void Value(const FieldName& name, std::int32_t& value, Members members) = 0;
  virtual void Value(const FieldName& name, std::vector<std::int32_t>& values, Members members);

  /// Enters a record or list until `Close`. Returns false if it does not exist: writers use `present`, readers check
  /// the data.
  virtual bool Open(const FieldName& name, Shape shape, bool present) = 0;
  /// Enters the next item of a list. Returns false after the last one: writers use `more`, readers check the data.
  /// Readers create the rule if it is null.
  virtual bool OpenItem(const char* element, bool more) = 0;
  virtual bool OpenItem(const RuleKinds& kinds, std::shared_ptr<Rule>& rule) = 0;
  virtual void Close() = 0;

 private:
  template <class E>
  static constexpr auto members = [] {
    constexpr const auto& names = XmlNames(E{});
    std::array<std::pair<std::int32_t, std::string_view>, std::size(names)> result;
    for (std::size_t i = 0; i < result.size(); ++i)
      result[i] = {static_cast<std::int32_t>(names[i].first), names[i].second};
    return result;
  }();

  template <Described T>
  void Walk(std::vector<T>& records, const char* element) {
    for (std::size_t i = 0; OpenItem(element, i < records.size()); ++i) {
      (i < records.size() ? records[i] : records.emplace_back()).Describe(*this);
      Close();
    }
    Close();
  }
  template <std::derived_from<Rule> T>
  void Walk(std::vector<std::shared_ptr<T>>& rules, const Kinds<std::remove_const_t<T>>& kinds) {
    using Changeable = std::remove_const_t<T>;
    for (std::size_t i = 0;; ++i) {
      std::shared_ptr<Rule> rule = i < rules.size() ? std::const_pointer_cast<Changeable>(rules[i]) : nullptr;
      if (!OpenItem(kinds, rule)) break;
      rule->Describe(*this);
      Close();
      if (i == rules.size()) rules.push_back(std::static_pointer_cast<Changeable>(std::move(rule)));
    }
    Close();
  }

  bool readsJson_;
};

}  // namespace corvane
