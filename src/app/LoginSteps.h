#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace corvane {

/// Receives a localised description and the progress from 0 to 1.
using OnLoginProgress = std::function<void(const std::string& status, float progress)>;

/// Counts the steps of a login attempt.
class LoginSteps {
 public:
  static constexpr int Total = 17;

  explicit LoginSteps(OnLoginProgress show) : show_(std::move(show)) {}

  /// Starts the next step. `name` is for logs and telemetry, `statusKey` for the player.
  void Take(std::string_view name, std::string_view statusKey);
  /// Reports progress within a step. 0 keeps the progress of the steps.
  void Show(const std::string& status, float progress) const;

 private:
  OnLoginProgress show_;
  int completed_ = 0;
};

}  // namespace corvane
