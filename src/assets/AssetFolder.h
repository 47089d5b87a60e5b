#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "assets/Assets.h"

namespace corvane {

std::string LowerCase(std::string_view text);

/// Plain files as assets, by name in any letter case and without ending. Looked through once.
class AssetFolder {
 public:
  enum class Names : std::uint8_t { Flat, Paths };  ///< without or with the folders inside
  AssetFolder(const std::filesystem::path& folder, Names names);

  AssetData Read(std::string_view name) const;
  const std::map<std::string, std::filesystem::path, std::less<>>& Files() const { return files_; }

 private:
  std::map<std::string, std::filesystem::path, std::less<>> files_;
};

}  // namespace corvane
