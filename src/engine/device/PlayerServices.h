#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

/// The phone's player services: sign-in on all devices of a player, a small saved game, and achievements. Main thread
/// only.
class PlayerServices {
 public:
  virtual ~PlayerServices() = default;

  /// With `silently` it shows no dialog and only succeeds if the player has signed in before.
  virtual void SignIn(bool silently, std::function<void(bool success)> whenDone) = 0;
  virtual void SignOut() = 0;
  virtual bool IsSignedIn() const = 0;

  // --- require a signed-in player ---
  /// Returns the saved bytes, which are empty before the first save. Returns nothing after an error.
  virtual void ReadSavedGame(const std::string& name,
                             std::function<void(const std::optional<std::string>& data)> whenDone) = 0;
  virtual void WriteSavedGame(const std::string& name, const std::string& data,
                              std::function<void(bool success)> whenDone) = 0;
  virtual void DeleteSavedGame(const std::string& name, std::function<void(bool success)> whenDone) = 0;
  /// `progress` is in percent.
  virtual void ReportProgress(const std::string& achievementID, float progress) = 0;

  /// Null if the device has none.
  static PlayerServices* Current();
  static void SetCurrent(std::unique_ptr<PlayerServices> services);
};

}  // namespace engine
