#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"

namespace corvane {

/// Reads plain files as assets. Paths are relative to the folder, ignore case and omit the extension. The folder is
/// scanned once.
class AssetFolder {
 public:
  explicit AssetFolder(const std::filesystem::path& folder);

  AssetData Read(std::string_view path) const;
  /// Returns the sorted, lower-case paths of the files in a folder.
  std::vector<std::string> Names(std::string_view folder) const;

 private:
  std::map<std::string, std::filesystem::path, std::less<>> files_;
};

}  // namespace corvane
