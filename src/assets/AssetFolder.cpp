/*
 * Scans a folder tree once in the constructor and answers later lookups from that sorted map, so a
 * file is opened only when Read asks for its content.
 */
#include "assets/AssetFolder.h"

#include "engine/files/Files.h"
#include "foundation/TextTools.h"

namespace corvane {

namespace fs = std::filesystem;

AssetFolder::AssetFolder(const fs::path& folder) {
  std::error_code error;
  for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (!entry->is_regular_file(error)) continue;
    const fs::path inside = entry->path().lexically_relative(folder).replace_extension();
    // The first file met wins if two differ only in extension or case, since try_emplace keeps an
    // existing entry.
    files_.try_emplace(LowerCase(inside.generic_string()), entry->path());
  }
}

AssetData AssetFolder::Read(std::string_view path) const {
  const auto file = files_.find(LowerCase(path));
  auto data = file == files_.end() ? std::nullopt : engine::Files::Read(file->second);
  return data ? AssetData(*std::move(data)) : AssetData();
}

std::vector<std::string> AssetFolder::Names(std::string_view folder) const {
  // The slash keeps "maps" from matching "maps-2/a". Matching keys are adjacent because the map is
  // sorted.
  const std::string start = LowerCase(folder) + '/';
  std::vector<std::string> names;
  for (auto file = files_.lower_bound(start); file != files_.end() && file->first.starts_with(start); ++file)
    names.push_back(file->first);
  return names;
}

}  // namespace corvane
