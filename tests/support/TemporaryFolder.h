/*
 * Makes a uniquely named folder in the system's temporary directory and removes it with its
 * contents on destruction.
 */
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

namespace corvane {

/// A fresh folder that goes with this object.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "corvane-XXXXXX").string();
    // mkdtemp replaces the X's in place, so name holds the real path only after this call.
    if (!mkdtemp(name.data())) throw std::runtime_error("Cannot make a temporary folder");
    path_ = name;
  }
  ~TemporaryFolder() {
    // With an error code, a failed removal does not throw out of the destructor.
    std::error_code error;
    std::filesystem::remove_all(path_, error);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;

  const std::filesystem::path& Path() const { return path_; }
  std::filesystem::path operator/(std::string_view name) const { return path_ / name; }

 private:
  std::filesystem::path path_;
};

}  // namespace corvane
