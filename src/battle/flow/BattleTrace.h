#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace corvane {

/// Logs details of battles for testers if a setting enables it. Otherwise no text is created:
///
///   if (BattleTrace::attacks) BattleTrace::Say({"killed ", unit.XmlName()});
struct BattleTrace {
  static inline bool attacks = false;  ///< COMBAT_DEBUG
  static inline bool choices = false;  ///< AI_DEBUG: the scores of the AI

  struct Part : std::string {
    Part(const char* text) : std::string(text) {}
    Part(std::string_view text) : std::string(text) {}
    Part(const std::string& text) : std::string(text) {}
    template <class Number>
    requires std::is_arithmetic_v<Number> Part(Number number) : std::string(std::to_string(number)) {}
  };
  static void Say(std::initializer_list<Part> parts);
  /// Reads the settings for the following battles.
  static void Load();
};

}  // namespace corvane
