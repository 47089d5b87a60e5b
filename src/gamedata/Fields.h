#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// What a field is called in the two stored forms. In XML a leading '@' marks an attribute: `{"@heal_party",
/// "healPercent"}`.
struct FieldName {
  constexpr FieldName(const char* both) : xml(both), json(both) {}
  constexpr FieldName(const char* xml, const char* json) : xml(xml), json(json) {}
  std::string_view xml;
  std::string_view json;
};

/// One kind of a family of rules: its item name in XML, its id in JSON records, and how it is made.
template <class Base>
struct RuleKind {
  const char* xml;
  std::int32_t id;
  std::shared_ptr<Base> (*make)();
};

/// A definition class says once, in `void Describe(Fields& f)`, which fields it has. Readers and writers of both stored
/// forms walk the same description, and so do checks and defaults.
/// ```
/// void StageXML::Describe(Fields& f) {
///   f({"@clear_effects", "clearEffects"}, clearEffects, 1);
///   f.List({"enemies", "Enemies"}, "enemy", enemies);
///   f.Family({"passive_effects", "PassiveEffectBinders"}, passiveEffects, passiveEffectKinds);
/// }
/// ```
class Fields {
 public:
  virtual ~Fields() = default;

  void operator()(FieldName name, bool& value, bool fallback = false) { Scalar(name, value, fallback); }
  void operator()(FieldName name, std::int32_t& value, std::int32_t fallback = 0) { Scalar(name, value, fallback); }
  void operator()(FieldName name, float& value, float fallback = 0) { Scalar(name, value, fallback); }
  void operator()(FieldName name, std::string& value, std::string_view fallback = {}) { Scalar(name, value, fallback); }
  /// An enum by its constexpr table of names; the JSON form may hold the number instead.
  template <class E, std::size_t N>
  void operator()(FieldName name, E& value, E fallback, const std::pair<E, std::string_view> (&names)[N]) {
    auto number = static_cast<std::int64_t>(value);
    std::vector<std::pair<std::int64_t, std::string_view>> table;
    for (const auto& [member, text] : names) table.emplace_back(static_cast<std::int64_t>(member), text);
    Enum(name, number, static_cast<std::int64_t>(fallback), table);
    value = static_cast<E>(number);
  }

  /// A record within this one; absent unless the data has it.
  template <class T>
  void Record(FieldName name, std::optional<T>& value) {
    Nested(name, value.has_value(), [&](Fields& inner) { (value ? *value : value.emplace()).Describe(inner); });
  }

  /// Records in order. An absent list is told apart from an empty one.
  template <class T>
  void List(FieldName name, const char* item, std::optional<std::vector<T>>& values) {
    Items(
        name, item, values ? std::optional(values->size()) : std::nullopt, [&] { values.emplace(); },
        [&](std::size_t i, Fields& inner) {
          (i < values->size() ? (*values)[i] : values->emplace_back()).Describe(inner);
        });
  }

  /// Rules of one family, each of its own kind.
  template <class Base>
  void Family(FieldName name, std::optional<std::vector<std::shared_ptr<Base>>>& values,
              std::span<const RuleKind<Base>> kinds);

 protected:
  virtual void Scalar(FieldName name, bool& value, bool fallback) = 0;
  virtual void Scalar(FieldName name, std::int32_t& value, std::int32_t fallback) = 0;
  virtual void Scalar(FieldName name, float& value, float fallback) = 0;
  virtual void Scalar(FieldName name, std::string& value, std::string_view fallback) = 0;
  using EnumNames = std::span<const std::pair<std::int64_t, std::string_view>>;
  virtual void Enum(FieldName name, std::int64_t& value, std::int64_t fallback, EnumNames names) = 0;
  virtual void Nested(FieldName name, bool present, const std::function<void(Fields&)>& describe) = 0;
  virtual void Items(FieldName name, const char* item, std::optional<std::size_t> count,
                     const std::function<void()>& begin, const std::function<void(std::size_t, Fields&)>& describe) = 0;
};

}  // namespace corvane
