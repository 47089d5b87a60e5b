#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace corvane {

/// Testers' lines in the log about what happens in battles. Nothing is written, and no text made, unless a setting
/// wants them:
///
///   if (BattleTrace::attacks) BattleTrace::Say({"killed ", unit.XmlName()});
struct BattleTrace {
  static inline bool attacks = false;  ///< COMBAT_DEBUG
  static inline bool choices = false;  ///< AI_DEBUG: what the AI thinks of

  struct Part : std::string {
    Part(const char* text) : std::string(text) {}
    Part(std::string_view text) : std::string(text) {}
    Part(const std::string& text) : std::string(text) {}
    template <class Number>
    requires std::is_arithmetic_v<Number> Part(Number number) : std::string(std::to_string(number)) {}
  };
  static void Say(std::initializer_list<Part> parts);
  /// As the settings say, for the battles to come.
  static void Load();
};

}  // namespace corvane
