#pragma once

#include <string>
#include <vector>

#include <sys/types.h>

namespace corvane {

/// A realm of the player's own: the program `realm` beside this one, for as long as the object lives.
class RealmProcess {
 public:
  /// Waits until it is open; throws Error when it does not start. The options are those of the program, such as
  /// {"--world", file}.
  explicit RealmProcess(const std::vector<std::string>& options = {});
  ~RealmProcess();
  RealmProcess(const RealmProcess&) = delete;
  RealmProcess& operator=(const RealmProcess&) = delete;

  /// What leads the client to it, as KEY=value.
  const std::vector<std::string>& Settings() const { return settings_; }

 private:
  pid_t process_ = -1;
  std::vector<std::string> settings_;
};

}  // namespace corvane
