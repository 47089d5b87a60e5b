#pragma once

#include <memory>
#include <string>

namespace corvane {

/// Common dialogs for code that does not know the screens. Implemented in `app/`. Without an implementation they are
/// only logged.
class Dialogs {
 public:
  virtual ~Dialogs() = default;
  static Dialogs& Current();
  static void SetCurrent(std::shared_ptr<Dialogs> dialogs);

  /// Shows a connection error. `errorCode` is a localisation key or a text from the server. With `forceLogout` the
  /// player can only log out.
  virtual void PresentBasicConnectionErrorDialog(const std::string& errorCode, bool forceLogout = true);
  /// Shows a message. Both arguments are localisation keys or plain texts.
  virtual void PresentMessage(const std::string& title, const std::string& message);
};

}  // namespace corvane
