#pragma once

#include <string>
#include <vector>

#include <sys/types.h>

namespace corvane {

/// Runs the program `realm`, which is next to this one, for the player. It ends with this object.
class RealmProcess {
 public:
  /// Waits until the realm is ready. Throws Error if it does not start. The options are those of the program, such as
  /// {"--world", file}.
  explicit RealmProcess(const std::vector<std::string>& options = {});
  ~RealmProcess();
  RealmProcess(const RealmProcess&) = delete;
  RealmProcess& operator=(const RealmProcess&) = delete;

  /// Returns the settings with which the client uses the realm, as KEY=value.
  const std::vector<std::string>& Settings() const { return settings_; }

 private:
  pid_t process_ = -1;
  std::vector<std::string> settings_;
};

}  // namespace corvane
