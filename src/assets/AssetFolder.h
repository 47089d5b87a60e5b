#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"

namespace corvane {

/// Plain files as assets, by their path inside the folder, in any letter case and without ending. Looked through once.
class AssetFolder {
 public:
  explicit AssetFolder(const std::filesystem::path& folder);

  AssetData Read(std::string_view path) const;
  /// The paths of what lies in that folder, in order, in lower case.
  std::vector<std::string> Names(std::string_view folder) const;

 private:
  std::map<std::string, std::filesystem::path, std::less<>> files_;
};

}  // namespace corvane
