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

/// One content version on this device: its bundles, and which variant of each the player wants. Any thread.
class BundleCatalogue {
 public:
  enum class FileNames : std::uint8_t { Plain, WithHash };  ///< of packed content and of what was downloaded

  /// Of several variants of a bundle, the one named first in `activeVariants` is taken, else the first there is.
  BundleCatalogue(BundleManifest manifest, const std::vector<std::string>& activeVariants, std::filesystem::path folder,
                  FileNames fileNames);
  /// What the packer made; null when the folder holds none.
  static std::shared_ptr<BundleCatalogue> OfFolder(const std::filesystem::path& folder);

  const BundleManifest& Manifest() const { return manifest_; }
  /// The bundle that stands for a name: "speech" may be "speech.en_us".
  std::string RemapVariantName(std::string_view name) const;
  std::filesystem::path FileOf(std::string_view bundle) const;
  bool IsHere(std::string_view bundle) const;

  /// Null when the bundle is not here. The file of a damaged one is deleted, so that it is downloaded again.
  BundlePtr Open(std::string_view bundle);
  /// One that came and found no room on the disk serves from memory.
  BundlePtr Hold(std::string_view bundle, std::string content);
  /// Empty when the bundle is not here or lacks the asset. Throws FormatError when the asset is damaged.
  AssetData Read(std::string_view bundle, std::string_view asset, std::size_t most = Bundle::all);
  /// Whoever uses one goes on using it. Those without a file stay.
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
