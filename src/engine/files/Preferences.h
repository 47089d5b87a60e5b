#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// Small values by name that persist between runs. Saved after each step with changes.
class Preferences {
 public:
  static bool Has(std::string_view name);
  static std::string GetString(std::string_view name, std::string_view fallback = "");
  static std::int32_t GetInt(std::string_view name, std::int32_t fallback = 0);
  static float GetFloat(std::string_view name, float fallback = 0);
  static void SetString(std::string_view name, std::string_view value);
  static void SetInt(std::string_view name, std::int32_t value);
  static void SetFloat(std::string_view name, float value);
  static void Delete(std::string_view name);
  static void DeleteAll();
  static void Save();
  /// Saves on another thread, because the disk may be slow.
  static void SaveInBackground();
};

}  // namespace engine
