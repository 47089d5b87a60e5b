#pragma once

#include <memory>
#include <string>

namespace corvane {

/// The game's common dialogs, for folders that know no screens. `app/` fills it in; until then they are only logged.
class Dialogs {
 public:
  virtual ~Dialogs() = default;
  static Dialogs& Current();
  static void SetCurrent(std::shared_ptr<Dialogs> dialogs);

  /// Says that the connection failed and why: a localisation key or a text of the server. The player can only log out
  /// when it forces that.
  virtual void PresentBasicConnectionErrorDialog(const std::string& errorCode, bool forceLogout = true);
  /// Tells the player something. Keys of texts, or texts as they stand.
  virtual void PresentMessage(const std::string& title, const std::string& message);
};

}  // namespace corvane
