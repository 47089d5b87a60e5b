#pragma once

#include <filesystem>

#include "engine/device/PlayerServices.h"

namespace corvane {

/// Replaces a phone's player services. All devices that share a folder belong to one player, and saved games are files
/// in it. The sign-in survives restarts.
class PlayerServicesStandIn final : public engine::PlayerServices {
 public:
  explicit PlayerServicesStandIn(std::filesystem::path folder) : folder_(std::move(folder)) {}

  void SignIn(bool silently, std::function<void(bool success)> whenDone) override;
  void SignOut() override;
  bool IsSignedIn() const override { return isSignedIn_; }
  void ReadSavedGame(const std::string& name,
                     std::function<void(const std::optional<std::string>& data)> whenDone) override;
  void WriteSavedGame(const std::string& name, const std::string& data,
                      std::function<void(bool success)> whenDone) override;
  void DeleteSavedGame(const std::string& name, std::function<void(bool success)> whenDone) override;
  void ReportProgress(const std::string& achievementID, float progress) override;

 private:
  const std::filesystem::path folder_;
  bool isSignedIn_ = false;
};

}  // namespace corvane
