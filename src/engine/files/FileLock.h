#pragma once

#include <filesystem>

namespace engine {

/// A lock on a file or folder. Only one thread of one program can have it at a time.
class FileLock {
 public:
  enum class Wait : bool { No, Yes };

  /// Creates the file if it is missing. Don't lock a file that is replaced while the lock is held: the new file is not
  /// locked.
  explicit FileLock(const std::filesystem::path& path, Wait wait = Wait::Yes);
  ~FileLock();
  FileLock(const FileLock&) = delete;

  /// False if somebody else has the lock, or if the file cannot be opened.
  explicit operator bool() const { return file_ >= 0; }

 private:
  int file_ = -1;
};

}  // namespace engine
