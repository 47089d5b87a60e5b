#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Errors.h"

namespace engine {

/// The disk is full, or the program may not write there.
class StorageError : public corvane::Error {
 public:
  using Error::Error;
};

/// File access for the program. Names from outside must not lead out of their folder. Any thread.
class Files {
 public:
  /// The folder for permanent data. Created if it is missing. Main thread only.
  static const std::filesystem::path& DataFolder();
  /// An empty path creates a temporary folder, which is deleted when another folder is set or the program ends.
  static void SetDataFolder(std::filesystem::path folder);
  /// The folder of files that ship with the program: `content/builtin/` next to it or above it.
  static const std::filesystem::path& BuiltInFolder();

  /// Appends the name to the folder. Throws ArgumentError if the result is outside the folder.
  static std::filesystem::path Inside(const std::filesystem::path& folder, std::string_view name);

  /// Returns nothing if the file is missing or unreadable.
  static std::optional<std::string> Read(const std::filesystem::path& path);
  /// Writes a new file and moves it into place, so that a crash never leaves half a file. Creates missing folders.
  /// Throws StorageError if the disk or the folder is the cause, otherwise Error, with the file name. Without flushing,
  /// the file may be empty after a power loss, but writing is some milliseconds faster.
  enum class Flush : bool { No, Yes };
  static void Write(const std::filesystem::path& path, std::string_view data, Flush flush = Flush::Yes);
  /// Writes a file that other users of the machine cannot read.
  static void WriteSecret(const std::filesystem::path& path, std::string_view data);
  /// Appends to the file. Throws the same errors as Write.
  static void Append(const std::filesystem::path& path, std::string_view data);
  /// Returns false if the file did not exist.
  static bool Delete(const std::filesystem::path& path);
  /// Returns sorted file names without unfinished files.
  static std::vector<std::string> List(const std::filesystem::path& folder);
};

/// A file mapped into memory. Its bytes are valid as long as a copy exists.
class MappedFile {
 public:
  static std::optional<MappedFile> Open(const std::filesystem::path& path);
  /// For data that could not be stored.
  static MappedFile InMemory(std::string content);
  std::span<const std::uint8_t> Bytes() const { return {data_.get(), size_}; }

 private:
  std::shared_ptr<const std::uint8_t> data_;
  std::size_t size_ = 0;
};

}  // namespace engine
