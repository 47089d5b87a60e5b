#pragma once

#include <any>
#include <map>
#include <string_view>

#include "foundation/Json.h"
#include "realm/game/PlainJson.h"

namespace corvane::realm {

/// Data of features about a player, or about all players: one value per type.
///
///   struct Opponent { QxGukey id; };
///   player.Of<Opponent>().id = rival.id;
///
/// It is saved with the world. Values of the last run stay JSON until a feature asks for them, so types need no
/// registration. Type names must be unique: a second type with the same name gets a std::bad_any_cast.
class FeatureData {
 public:
  template <class T>
  T& Of() {
    Value& its = values_[NameOf<T>()];
    if (!its.value.has_value()) {
      its = {T(), [](const std::any& value) { return ToJson(std::any_cast<const T&>(value)); }};
      if (const JsonValue* kept = json_.Find(NameOf<T>()))
        TryFromJson(*kept, std::any_cast<T&>(its.value), NameOf<T>());
    }
    return std::any_cast<T&>(its.value);
  }
  template <class T>
  const T& Of() const {
    return const_cast<FeatureData&>(*this).Of<T>();
  }

 protected:
  void Keep(const auto& keep) {
    for (const auto& [name, its] : values_) {
      json_.Remove(name);
      if (JsonValue json = its.toJson(its.value); !json.IsNull()) json_.Put(name, std::move(json));
    }
    keep("features", json_);
  }

 private:
  struct Value {
    std::any value;
    JsonValue (*toJson)(const std::any& value);
  };

  /// Returns the name without namespaces, so that types can be moved: "Opponent".
  template <class T>
  static consteval std::string_view NameOf() {
    // "... [with T = corvane::realm::{anonymous}::Opponent; std::string_view = ..."
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find(';'));
    return name.substr(name.substr(0, name.find('<')).rfind(':') + 1);
  }

  std::map<std::string_view, Value> values_;
  JsonObject json_;
};

}  // namespace corvane::realm
