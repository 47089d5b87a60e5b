#pragma once

#include <filesystem>

namespace engine {

/// While it lives, nobody else has one of the same folder: no thread, and no other run of the program. Waits for it.
class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

 private:
  int folder_;
};

}  // namespace engine
