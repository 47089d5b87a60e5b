#pragma once

#include <string>
#include <vector>

#include <sys/types.h>

namespace corvane {

/// Runs the program `realm`, which is next to this one, while this object exists.
class RealmProcess {
 public:
  /// Waits until the realm accepts connections. Throws Error if it does not start. Takes the options of the program,
  /// such as {"--world", file}.
  explicit RealmProcess(const std::vector<std::string>& options = {});
  ~RealmProcess();
  RealmProcess(const RealmProcess&) = delete;
  RealmProcess& operator=(const RealmProcess&) = delete;

  /// The settings that connect the client to this realm, as KEY=value.
  const std::vector<std::string>& Settings() const { return settings_; }

 private:
  pid_t process_ = -1;
  std::vector<std::string> settings_;
};

}  // namespace corvane
