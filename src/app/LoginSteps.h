#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace corvane {

/// What a login does, in the player's language, and how far it is, from 0 to 1.
using OnLoginProgress = std::function<void(const std::string& status, float progress)>;

/// Counts the steps of one attempt to log in.
class LoginSteps {
 public:
  static constexpr int Total = 17;

  explicit LoginSteps(OnLoginProgress show) : show_(std::move(show)) {}

  /// The next one begins. The name is for log and telemetry, the key for the player.
  void Take(std::string_view name, std::string_view statusKey);
  /// Within a step. A progress of 0 leaves it at that of the steps.
  void Show(const std::string& status, float progress) const;

 private:
  OnLoginProgress show_;
  int completed_ = 0;
};

}  // namespace corvane
