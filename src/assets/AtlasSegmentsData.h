#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "assets/AssetData.h"

namespace corvane {

/// Which part holds a sprite, for atlases that were too large for one sheet.
class AtlasSegmentsData {
 public:
  /// Takes the table's place. Without a table all stays as it was, which is reported.
  void Load(const AssetData& table);

  bool IsAtlasSegmented(std::string_view atlas) const { return mappings_.contains(atlas); }
  /// All that it consists of, itself when it has but one sheet.
  std::set<std::string> PartsOf(std::string_view atlas) const;
  /// "maps-2" for a sprite on the third sheet of "maps"; empty when the atlas has but one, or not that sprite.
  std::string GetMappedAtlasFor(std::string_view atlas, std::string_view sprite) const;

 private:
  std::map<std::string, std::map<std::string, std::int32_t, std::less<>>, std::less<>> mappings_;
};

}  // namespace corvane
