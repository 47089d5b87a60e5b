#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/Services.h"

namespace corvane {

enum class TimedModifierType : std::int32_t { Unknown, DuelOpponents };

/// A temporary change to the game.
class ITimedModifier {
 public:
  virtual ~ITimedModifier() = default;
  /// Takes the parts of its text between colons, the name first. Returns false if they are invalid.
  virtual bool Load(const std::vector<std::string_view>& parts) = 0;
};

/// Sets the players in the dueling hall: "duel_opponents:id,id".
struct DuelOponentsModifier final : ITimedModifier {
  bool Load(const std::vector<std::string_view>& parts) override;
  std::vector<std::string> Opponents;
};

/// Provides the changes from the table "timed_modifiers" that are active now:
///
///   if (const auto duels = Services::Get<TimedModifierManager>().GetCurrentModifier<DuelOponentsModifier>(
///           TimedModifierType::DuelOpponents))
class TimedModifierManager final : public IService {
 public:
  void OnDestroy() override { _lastCheckTime.reset(); }
  void OnLogout() override { _lastCheckTime.reset(); }

  /// Returns null if there is none.
  template <class T>
  std::shared_ptr<const T> GetCurrentModifier(TimedModifierType type) {
    RefreshCurrentModifiers();
    const auto found = currentModifiers.find(type);
    return found == currentModifiers.end() ? nullptr : std::dynamic_pointer_cast<const T>(found->second);
  }

 private:
  struct TimedModifierData {
    std::string TimeSpanID, ModifierStr;
  };
  void RefreshCurrentModifiers();
  void BuildModifiersData();
  void RefreshModifiers();
  void ParseCurrentDataToModifers();

  std::map<TimedModifierType, std::shared_ptr<const ITimedModifier>> currentModifiers;
  std::vector<TimedModifierData> currentData, nextPossibleData;
  std::optional<DateTime> _lastCheckTime;  // time of the last full build, by the device's clock
};

}  // namespace corvane
