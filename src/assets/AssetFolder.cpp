#include "assets/AssetFolder.h"

#include <algorithm>

#include "engine/files/Files.h"

namespace corvane {

namespace fs = std::filesystem;

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
  return lower;
}

AssetFolder::AssetFolder(const fs::path& folder, Names names) {
  std::error_code error;
  for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    if (!entry->is_regular_file(error)) continue;
    const fs::path inside = entry->path().lexically_relative(folder).replace_extension();
    files_.try_emplace(LowerCase(names == Names::Flat ? inside.filename().string() : inside.generic_string()),
                       entry->path());
  }
}

AssetData AssetFolder::Read(std::string_view name) const {
  const auto file = files_.find(LowerCase(name));
  auto data = file == files_.end() ? std::nullopt : engine::Files::Read(file->second);
  if (!data) return {};
  const auto owner = std::make_shared<const std::string>(*std::move(data));
  return {owner, {reinterpret_cast<const std::uint8_t*>(owner->data()), owner->size()}};
}

}  // namespace corvane
