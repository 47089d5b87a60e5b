/*
 * Maps each atlas and sprite to a segment number and builds sheet names by appending a hyphen and
 * that number. Load fills the table that the lookups use; an atlas without an entry counts as a
 * single sheet.
 */
#include "assets/AtlasSegmentsData.h"

#include "foundation/Logger.h"
#include "foundation/Table.h"

namespace corvane {

void AtlasSegmentsData::Load(const AssetData& table) {
  if (!table) return Logger::Error("Failed to load atlas csv");
  // Built before the old table is cleared, so an exception thrown here leaves the old mappings in
  // place.
  const Table rows("atlas-segment-mapping", table.Text());
  mappings_.clear();
  for (const Row row : rows) {
    const std::string atlas = row.GetOr("atlas", ""), sprite = row.GetOr("sprite", "");
    const std::int32_t segment = row.GetOr("segment", -1);
    if (segment < 0)
      Logger::Warning("Ignoring atlas segment mapping for " + atlas + ' ' + sprite + " since the segment is NaN");
    else
      mappings_[atlas][sprite] = segment;
  }
}

std::set<std::string> AtlasSegmentsData::PartsOf(std::string_view atlas) const {
  const auto sprites = mappings_.find(atlas);
  if (sprites == mappings_.end()) return {std::string(atlas)};
  std::set<std::string> parts;
  // The set merges sprites on the same sheet: segments 0, 2 and 0 of "maps" give "maps-0" and
  // "maps-2".
  for (const auto& [sprite, segment] : sprites->second)
    parts.insert(std::string(atlas) + '-' + std::to_string(segment));
  return parts;
}

std::string AtlasSegmentsData::GetMappedAtlasFor(std::string_view atlas, std::string_view sprite) const {
  const auto sprites = mappings_.find(atlas);
  if (sprites == mappings_.end()) return {};
  const auto segment = sprites->second.find(sprite);
  return segment == sprites->second.end() ? "" : std::string(atlas) + '-' + std::to_string(segment->second);
}

}  // namespace corvane
