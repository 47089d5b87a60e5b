#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "foundation/Errors.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"
#include "protocol/MessageJson.h"

// Writes plain structs as JSON and reads them back, so that nobody has to list what is saved:
//
//   struct Mine { QxGukey id; int level = 1; };   <->   {"id": "00c0ffee...", "level": 1}
//
// C++ cannot list the members of a struct. `CountMembers` finds out how many values can initialise it, `MembersOf` gets
// as many members with a structured binding, and `MemberName` extracts each name from the compiler's description of a
// pointer to the member. Classes with private members list what is saved: `void Keep(const auto& keep) { keep("boards",
// boards_); }`.
namespace corvane::realm {

/// A value that is not saved, such as the state of a timer. Used like a pointer.
template <class T>
struct Fleeting {
  T value{};

  T& operator*() { return value; }
  const T& operator*() const { return value; }
  T* operator->() { return &value; }
  const T* operator->() const { return &value; }
};
template <class T>
constexpr bool isFleeting = false;
template <class T>
constexpr bool isFleeting<Fleeting<T>> = true;

// --- members of plain structs ---

struct Anything {
  template <class T>
  operator T() const;
};

template <class T, class... Values>
consteval std::size_t CountMembers() {
  if constexpr (requires { T{Values()..., Anything()}; })
    return CountMembers<T, Values..., Anything>();
  else
    return sizeof...(Values);
}

/// Returns references to the members in their order.
template <class T>
constexpr auto MembersOf(T& value) {
  constexpr std::size_t count = CountMembers<T>();
  static_assert(count >= 1 && count <= 6, "Add a branch here for structs with more members.");
  if constexpr (count == 1) {
    auto& [a] = value;
    return std::tie(a);
  } else if constexpr (count == 2) {
    auto& [a, b] = value;
    return std::tie(a, b);
  } else if constexpr (count == 3) {
    auto& [a, b, c] = value;
    return std::tie(a, b, c);
  } else if constexpr (count == 4) {
    auto& [a, b, c, d] = value;
    return std::tie(a, b, c, d);
  } else if constexpr (count == 5) {
    auto& [a, b, c, d, e] = value;
    return std::tie(a, b, c, d, e);
  } else {
    auto& [a, b, c, d, e, f] = value;
    return std::tie(a, b, c, d, e, f);
  }
}

template <class T>
extern T example;  // never defined; only the addresses of its members are used

/// GCC describes the pointer as "(& example<Mine>.Mine::level)".
template <auto* member>
consteval std::string_view MemberName() {
  const std::string_view text = __PRETTY_FUNCTION__;
  const std::size_t end = text.rfind(')'), begin = text.rfind(':', end) + 1;
  return text.substr(begin, end - begin);
}

/// True for classes that list what is saved.
template <class T>
concept ListsItsMembers = requires(T& value) {
  value.Keep([](std::string_view, auto&) {});
};

/// Calls `visit(name, member)` for everything that is saved.
template <class T>
void ForEachMember(T& value, const auto& visit) {
  if constexpr (ListsItsMembers<T>) {
    value.Keep(visit);
  } else {
    const auto members = MembersOf(value);
    [&]<std::size_t... i>(std::index_sequence<i...>) {
      (visit(MemberName<&std::get<i>(MembersOf(example<T>))>(), std::get<i>(members)), ...);
    }
    (std::make_index_sequence<std::tuple_size_v<decltype(members)>>());
  }
}

// --- JSON ---

template <class T>
concept JsonItself = std::is_arithmetic_v<T> || std::same_as<T, std::string> || std::same_as<T, JsonObject>;
template <class T>
concept Record = std::derived_from<T, QxNetMessageBase> && !ListsItsMembers<T>;
template <class T>
concept List = std::ranges::range<T> && !ListsItsMembers<T>;
template <class T>
concept Optional = requires(T& value) {
  value.has_value();
};
template <class T>
concept Pair = requires(T& value) {
  value.first, value.second;
};

/// Returns null if there is nothing to save.
template <class T>
JsonValue ToJson(const T& value) {
  if constexpr (isFleeting<T>) {
    return {};
  } else if constexpr (JsonItself<T>) {
    return value;
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<std::int32_t>(value);
  } else if constexpr (std::same_as<T, QxGukey>) {
    return value.ToString();
  } else if constexpr (Record<T>) {
    return WriteRecord(value);
  } else if constexpr (Optional<T>) {
    return value ? ToJson(*value) : JsonValue();
  } else if constexpr (Pair<T>) {
    return JsonArray{ToJson(value.first), ToJson(value.second)};
  } else if constexpr (List<T>) {
    JsonArray array;
    for (const auto& element : value) array.Add(ToJson(element));
    return array;
  } else {
    JsonObject object;
    ForEachMember(const_cast<T&>(value), [&](std::string_view name, const auto& member) {
      if (JsonValue json = ToJson(member); !json.IsNull()) object.Put(name, std::move(json));
    });
    return object;
  }
}

template <class T>
void FromJson(const JsonValue& json, T& value);

/// The number of saved values that this process could not read.
inline std::atomic<int> valuesLeftOut = 0;

/// Returns false, logs the error and counts the value if `read` throws.
bool TryToRead(std::string_view name, const auto& read) {
  try {
    read();
    return true;
  } catch (const std::exception& error) {
    Logger::Exception(error, "Cannot read a saved value, leaving it out: " + std::string(name));
    ++valuesLeftOut;
    return false;
  }
}
/// Other values are not affected if this one cannot be read.
template <class T>
bool TryFromJson(const JsonValue& json, T& value, std::string_view name) {
  return TryToRead(name, [&] { FromJson(json, value); });
}

/// Elements of maps have constant keys, which cannot be read into.
template <class T>
struct ElementOf {
  using Type = std::ranges::range_value_t<T>;
};
template <class T>
requires requires { typename T::mapped_type; }
struct ElementOf<T> {
  using Type = std::pair<typename T::key_type, typename T::mapped_type>;
};

/// Throws if the JSON has another type. Missing members keep their values.
template <class T>
void FromJson(const JsonValue& json, T& value) {
  const auto need = [](const auto* part) -> const auto& {
    return part ? *part : throw FormatError("Expected an object or array");
  };
  if constexpr (isFleeting<T>) {
    return;
  } else if constexpr (std::same_as<T, JsonObject>) {
    value = need(json.AsObject());
  } else if constexpr (JsonItself<T>) {
    value = json.To<T>();
  } else if constexpr (std::is_enum_v<T>) {
    value = static_cast<T>(json.To<std::int32_t>());
  } else if constexpr (std::same_as<T, QxGukey>) {
    value = QxGukey(json.To<std::string>());
  } else if constexpr (Record<T>) {
    ReadRecord(value, need(json.AsObject()));
  } else if constexpr (Optional<T>) {
    FromJson(json, value.emplace());
  } else if constexpr (Pair<T>) {
    FromJson(need(json.AsArray()).At(0), value.first);
    FromJson(need(json.AsArray()).At(1), value.second);
  } else if constexpr (List<T>) {
    value.clear();
    for (const JsonValue& its : need(json.AsArray()))
      if (typename ElementOf<T>::Type element{}; TryFromJson(its, element, "an element"))
        value.insert(value.end(), std::move(element));
  } else {
    const JsonObject& object = need(json.AsObject());
    ForEachMember(value, [&](std::string_view name, auto& member) {
      if (const JsonValue* its = object.Find(name)) TryFromJson(*its, member, name);
    });
  }
}

}  // namespace corvane::realm
