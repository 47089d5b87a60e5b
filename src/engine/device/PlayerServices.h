#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

/// The phone's service for players: who they are on all their devices, a small saved game that follows them, and
/// achievements. Main thread only.
class PlayerServices {
 public:
  virtual ~PlayerServices() = default;

  /// Silently it shows nothing, and only somebody who signed in earlier is signed in again.
  virtual void SignIn(bool silently, std::function<void(bool success)> whenDone) = 0;
  virtual void SignOut() = 0;
  virtual bool IsSignedIn() const = 0;

  // --- for whoever is signed in ---
  /// Its bytes, which are none before the first were written; nothing when it cannot be read.
  virtual void ReadSavedGame(const std::string& name,
                             std::function<void(const std::optional<std::string>& data)> whenDone) = 0;
  virtual void WriteSavedGame(const std::string& name, const std::string& data,
                              std::function<void(bool success)> whenDone) = 0;
  virtual void DeleteSavedGame(const std::string& name, std::function<void(bool success)> whenDone) = 0;
  /// In percent.
  virtual void ReportProgress(const std::string& achievementID, float progress) = 0;

  /// Null where there is none.
  static PlayerServices* Current();
  static void SetCurrent(std::unique_ptr<PlayerServices> services);
};

}  // namespace engine
