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

/// Files of the program. Names from outside are refused when they lead out of the folder they are given with.
/// Any thread.
class Files {
 public:
  /// What the program keeps from run to run; made when missing.
  static const std::filesystem::path& DataFolder();
  /// An empty path gives a fresh temporary one, which goes when another is set or the program ends.
  static void SetDataFolder(std::filesystem::path folder);
  /// What the program was delivered with: `content/builtin/` beside it or above it.
  static const std::filesystem::path& BuiltInFolder();

  /// Folder plus name; throws ArgumentError when the result would not lie inside the folder.
  static std::filesystem::path Inside(const std::filesystem::path& folder, std::string_view name);

  /// The whole file; nothing when there is none or it cannot be read.
  static std::optional<std::string> Read(const std::filesystem::path& path);
  /// Written beside and moved into place: a crash leaves the old file or the new one, never half of one. Makes the
  /// folders on the way. Throws Error, naming the file, if it cannot be written, and a StorageError if the disk or the
  /// folder is to blame.
  /// Small files of little worth need not be flushed, which takes milliseconds: after a loss of power they may be
  /// empty.
  enum class Flush : bool { No, Yes };
  static void Write(const std::filesystem::path& path, std::string_view data, Flush flush = Flush::Yes);
  /// The same, for what no other user of the machine may read.
  static void WriteSecret(const std::filesystem::path& path, std::string_view data);
  /// Adds to the end of the file. Throws like Write.
  static void Append(const std::filesystem::path& path, std::string_view data);
  /// False when there was no such file.
  static bool Delete(const std::filesystem::path& path);
  /// Names of the files in the folder, in order; without those that a crash left half written.
  static std::vector<std::string> List(const std::filesystem::path& folder);
};

/// A file mapped into memory; the bytes stay readable as long as a copy lives.
class MappedFile {
 public:
  static std::optional<MappedFile> Open(const std::filesystem::path& path);
  /// What found no place on the disk.
  static MappedFile InMemory(std::string content);
  std::span<const std::uint8_t> Bytes() const { return {data_.get(), size_}; }

 private:
  std::shared_ptr<const std::uint8_t> data_;
  std::size_t size_ = 0;
};

}  // namespace engine
