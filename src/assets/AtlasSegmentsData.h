#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "assets/AssetData.h"

namespace corvane {

/// Finds the sheet of a sprite in atlases that are too large for a single sheet.
class AtlasSegmentsData {
 public:
  /// Replaces the table. A missing table is reported and ignored. Throws FormatError if it is invalid.
  void Load(const AssetData& table);

  bool IsAtlasSegmented(std::string_view atlas) const { return mappings_.contains(atlas); }
  /// Returns the sheets of an atlas, or the atlas itself if it has only one.
  std::set<std::string> PartsOf(std::string_view atlas) const;
  /// Returns "maps-2" for a sprite on the third sheet of "maps". Returns an empty text for atlases with one sheet and
  /// for missing sprites.
  std::string GetMappedAtlasFor(std::string_view atlas, std::string_view sprite) const;

 private:
  std::map<std::string, std::map<std::string, std::int32_t, std::less<>>, std::less<>> mappings_;
};

}  // namespace corvane
