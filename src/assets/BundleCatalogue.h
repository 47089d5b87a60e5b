#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "assets/Bundle.h"
#include "assets/BundleManifest.h"

namespace corvane {

/// The bundles of one content version on this device, with the active variant of each. Any thread.
class BundleCatalogue {
 public:
  enum class FileNames : std::uint8_t { Plain, WithHash };  ///< for packed and for downloaded bundles

  /// Chooses the first of `activeVariants` that a bundle has, otherwise its first variant.
  BundleCatalogue(BundleManifest manifest, const std::vector<std::string>& activeVariants, std::filesystem::path folder,
                  FileNames fileNames);
  /// Reads a folder of packed content. Returns null if it has none.
  static std::shared_ptr<BundleCatalogue> OfFolder(const std::filesystem::path& folder);

  const BundleManifest& Manifest() const { return manifest_; }
  /// Returns the bundle with its variant: "speech" may become "speech.en_us".
  std::string RemapVariantName(std::string_view name) const;
  std::filesystem::path FileOf(std::string_view bundle) const;
  bool IsHere(std::string_view bundle) const;

  /// Returns null if the bundle is not here. Deletes damaged files, so that they are downloaded again.
  BundlePtr Open(std::string_view bundle);
  /// Keeps a downloaded bundle in memory because it could not be stored.
  BundlePtr Hold(std::string_view bundle, std::string content);
  /// Returns empty data if the bundle or asset is missing. Throws FormatError if the asset is damaged.
  AssetData Read(std::string_view bundle, std::string_view asset, std::size_t most = Bundle::all);
  /// Releases all bundles except those without a file. Users of a bundle keep it.
  void CloseAll();

 private:
  BundleManifest manifest_;
  std::map<std::string, std::string, std::less<>> variants_;
  std::filesystem::path folder_;
  FileNames fileNames_;
  std::mutex mutex_;
  std::map<std::string, BundlePtr, std::less<>> open_;
};

}  // namespace corvane
