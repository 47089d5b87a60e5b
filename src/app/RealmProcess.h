#pragma once

#include <string>

#include <sys/types.h>

namespace corvane {

/// A realm of the player's own: the program `realm` beside this one, for as long as the object lives.
class RealmProcess {
 public:
  /// Waits until it is open; throws Error when it does not start.
  RealmProcess();
  ~RealmProcess();
  RealmProcess(const RealmProcess&) = delete;
  RealmProcess& operator=(const RealmProcess&) = delete;

  /// Where the client asks for its launch.
  const std::string& LaunchRoot() const { return launchRoot_; }

 private:
  pid_t process_ = -1;
  std::string launchRoot_;
};

}  // namespace corvane
