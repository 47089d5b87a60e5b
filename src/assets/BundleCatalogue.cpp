#include "assets/BundleCatalogue.h"

#include <algorithm>

#include "engine/files/Files.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {

using engine::Files;

BundleCatalogue::BundleCatalogue(BundleManifest manifest, const std::vector<std::string>& activeVariants,
                                 std::filesystem::path folder, FileNames fileNames)
    : manifest_(std::move(manifest)), folder_(std::move(folder)), fileNames_(fileNames) {
  std::map<std::string_view, std::ptrdiff_t> ranks;
  for (const auto& [name, entry] : manifest_.Bundles()) {
    const std::size_t dot = name.find('.');
    if (dot == name.npos) continue;
    const std::string_view base = std::string_view(name).substr(0, dot);
    const std::string_view variant = std::string_view(name).substr(dot + 1, name.find('.', dot + 1) - dot - 1);
    const std::ptrdiff_t rank = std::ranges::find(activeVariants, variant) - activeVariants.begin();
    const auto [best, first] = ranks.emplace(base, rank);
    if (!first && rank >= best->second) continue;
    best->second = rank;
    variants_.insert_or_assign(std::string(base), name);
  }
}

std::shared_ptr<BundleCatalogue> BundleCatalogue::OfFolder(const std::filesystem::path& folder) {
  const BundlePtr file = Bundle::Open(BundleManifest::name, folder / BundleManifest::name);
  if (!file) return nullptr;
  const AssetData manifest = file->Read(BundleManifest::name);
  return std::make_shared<BundleCatalogue>(BundleManifest::Parse(manifest.Text()), std::vector<std::string>{}, folder,
                                           FileNames::Plain);
}

std::string BundleCatalogue::RemapVariantName(std::string_view name) const {
  const auto variant = variants_.find(name.substr(0, name.find('.')));
  return variant == variants_.end() ? std::string(name) : variant->second;
}

std::filesystem::path BundleCatalogue::FileOf(std::string_view bundle) const {
  const BundleManifest::Entry* entry = manifest_.Find(bundle);
  if (!entry) throw KeyError("The catalogue has no bundle '" + std::string(bundle) + "'");
  return folder_ / (fileNames_ == FileNames::Plain ? std::string(bundle) : std::string(bundle) + '-' + entry->hash);
}

bool BundleCatalogue::IsHere(std::string_view bundle) const {
  std::error_code error;
  const BundleManifest::Entry* entry = manifest_.Find(bundle);
  return entry && std::filesystem::file_size(FileOf(bundle), error) == entry->bytes && !error;
}

BundlePtr BundleCatalogue::Open(std::string_view bundle) {
  if (!manifest_.Find(bundle)) return nullptr;
  const std::lock_guard lock(mutex_);
  if (const auto open = open_.find(bundle); open != open_.end()) return open->second;
  try {
    auto file = engine::MappedFile::Open(FileOf(bundle));
    if (!file) return nullptr;
    const auto bytes = file->Bytes();
    if (fileNames_ == FileNames::WithHash &&  // packed content is not checked at every start
        ContentHash({reinterpret_cast<const char*>(bytes.data()), bytes.size()}) != manifest_.Find(bundle)->hash)
      throw FormatError("The bundle '" + std::string(bundle) + "' differs from the download");
    return open_.emplace(bundle, std::make_shared<const Bundle>(std::string(bundle), *std::move(file))).first->second;
  } catch (const FormatError& error) {
    Logger::Exception(error, "Deleted a damaged bundle");
    Files::Delete(FileOf(bundle));
    return nullptr;
  }
}

BundlePtr BundleCatalogue::Hold(std::string_view bundle, std::string content) {
  auto held = std::make_shared<const Bundle>(std::string(bundle), engine::MappedFile::InMemory(std::move(content)));
  const std::lock_guard lock(mutex_);
  return open_.insert_or_assign(std::string(bundle), std::move(held)).first->second;
}

AssetData BundleCatalogue::Read(std::string_view bundle, std::string_view asset, std::size_t most) {
  const BundlePtr open = Open(bundle);
  try {
    return open ? open->Read(asset, most) : AssetData();
  } catch (const FormatError&) {
    Files::Delete(FileOf(bundle));
    throw;
  }
}

void BundleCatalogue::CloseAll() {
  const std::lock_guard lock(mutex_);
  std::erase_if(open_, [this](const auto& entry) { return IsHere(entry.first); });
}

}  // namespace corvane
