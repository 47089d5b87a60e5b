/*
 * Gives messages varied but repeatable content for tests. Fill walks from a message's class up
 * through its bases and hands each field to Value, which chooses by the field's type. Nested
 * messages lead back to Fill, and lists call Value for their items. All values come from one
 * random generator, so they depend on the seed and on the order of the fields.
 */
#pragma once

#include <random>

#include "protocol/Fields.h"

namespace corvane {

/// Fills every field of a message. Other seeds give other values.
class Filler {
 public:
  explicit Filler(std::uint32_t seed) : random_(seed) {}

  void Fill(QxNetMessageBase& message) {
    ++depth_;
    for (const MessageClass* type = &message.GetClass(); type; type = type->base)
      for (const MessageField& field : type->fields) VisitField(message, field, [&](auto&& value) { Value(value); });
    --depth_;
  }

 private:
  template <class T>
  void Value(T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      value = random_() % 2;
    } else if constexpr (std::is_integral_v<T>) {
      // The factor carries the 32 random bits into the upper half of 64-bit fields. Narrower types
      // keep the low bits.
      value = static_cast<T>(random_() * 0x9E3779B97F4A7C15u);
    } else if constexpr (std::is_same_v<T, float>) {
      // Division by 8 gives fractions without rounding. The result is never NaN, which would not
      // equal itself.
      value = static_cast<float>(static_cast<int>(random_())) / 8;
    } else if constexpr (std::is_same_v<T, QxGukey>) {
      value = QxGukey(random_() * 0x9E3779B97F4A7C15u, random_());
    } else if constexpr (std::is_same_v<T, DateTime>) {
      value = DateTime::FromDate(2022, 8, 10) + TimeSpan::FromSeconds(random_() % 1'000'000);
    } else if constexpr (std::is_same_v<T, std::string>) {
      value = std::string(texts[random_() % std::size(texts)]);
    } else if constexpr (std::is_base_of_v<QxNetMessageBase, T>) {
      Fill(value);
    } else if constexpr (requires { value.names; }) {
      value.value = static_cast<std::uint8_t>(random_());  // includes values outside the enumeration
    } else {
      // Lists have two items in the outer two levels and one below, so nested lists stay small but
      // are never empty.
      value.resize(depth_ < 3 ? 2 : 1);
      for (std::size_t i = 0; i < value.size(); ++i) Value(value[i]);
    }
  }

  // The texts cover empty, accented and Japanese ones, and lengths around the limit up to which
  // common libraries store a string without allocating.
  static constexpr std::string_view texts[] = {
      "", "a", "Flamme d'été", "exactly 15 long", "one that does not fit into a short string", "火の騎士"};
  std::mt19937 random_;
  int depth_ = 0;
};

}  // namespace corvane
