#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Files of the program. Names from outside are refused when they lead out of the folder they are given with.
class Files {
 public:
  /// What the program keeps from run to run; made when missing.
  static const std::filesystem::path& DataFolder();
  static void SetDataFolder(std::filesystem::path folder);
  /// What the program was delivered with: `content/` beside it, or where the settings say.
  static const std::filesystem::path& BuiltInFolder();
  static void SetBuiltInFolder(std::filesystem::path folder);

  /// Folder plus name; throws ArgumentError when the result would lie outside the folder.
  static std::filesystem::path Inside(const std::filesystem::path& folder, std::string_view name);

  static std::optional<std::string> Read(const std::filesystem::path& path);
  /// Written beside and moved into place: a crash leaves the old file or the new one, never half of one.
  static void Write(const std::filesystem::path& path, std::string_view data);
  static void Append(const std::filesystem::path& path, std::string_view data);
  static bool Delete(const std::filesystem::path& path);
  static std::vector<std::string> List(const std::filesystem::path& folder);  ///< names of files, in order
  static std::uint64_t FreeBytes();
};

/// A file mapped into memory; the bytes stay readable as long as a copy lives.
class MappedFile {
 public:
  static std::optional<MappedFile> Open(const std::filesystem::path& path);
  std::span<const std::uint8_t> Bytes() const { return {data_.get(), size_}; }

 private:
  std::shared_ptr<const std::uint8_t> data_;
  std::size_t size_ = 0;
};

}  // namespace engine
