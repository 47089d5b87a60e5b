#include "engine/files/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace engine {
namespace {

bool IsAt(const std::filesystem::path& path, int file) {
  struct stat here {};
  struct stat there {};
  return fstat(file, &here) == 0 && stat(path.c_str(), &there) == 0 && here.st_dev == there.st_dev &&
         here.st_ino == there.st_ino;
}

/// Returns false if somebody else has the lock.
bool Lock(int file, FileLock::Wait wait) {
  while (flock(file, wait == FileLock::Wait::Yes ? LOCK_EX : LOCK_EX | LOCK_NB) != 0)
    if (errno != EINTR) return errno != EWOULDBLOCK;  // some disks have no locks
  return true;
}

}  // namespace

FileLock::FileLock(const std::filesystem::path& path, Wait wait) {
  std::error_code none;
  const int access = std::filesystem::is_directory(path, none) ? O_RDONLY | O_DIRECTORY : O_RDWR | O_CREAT;
  while ((file_ = open(path.c_str(), access | O_CLOEXEC, 0644)) >= 0) {
    const bool hasLock = Lock(file_, wait);
    if (hasLock && IsAt(path, file_)) return;
    close(file_);
    file_ = -1;
    if (!hasLock) return;  // otherwise the previous owner has moved or deleted the file
  }
}

FileLock::~FileLock() {
  if (file_ >= 0) close(file_);
}

}  // namespace engine
