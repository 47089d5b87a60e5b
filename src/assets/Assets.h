#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"
#include "engine/Routine.h"

namespace corvane {

class BundleCatalogue;

/// The result of loading an asset: the asset, or the reason for the failure.
template <class T>
struct Loaded {
  T asset{};
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

/// Reads assets by bundle and name, whether the bundle is built in, downloaded or still missing:
///
///   const AssetData heroes = Assets::Read("gamedata", "heroes");
///   const auto theme = co_await Assets::Load<engine::SoundClipPtr>("music", "theme").Arrived();
///
/// Names are the file names in `content/` without folder and extension. They ignore case.
class Assets {
 public:
  /// Reads an asset of a bundle that is already here. Otherwise returns empty data. Any thread.
  static AssetData Read(std::string_view bundle, std::string_view name);
  /// Returns the sorted, lower-case names of the bundle's assets. Empty if it is built in or not here. Any thread.
  static std::vector<std::string> Names(std::string_view bundle);

  /// Reads a file that ships with the program, by its path: `ReadBuiltIn("GameData/locales")`. Any thread.
  static AssetData ReadBuiltIn(std::string_view path);
  /// Returns the sorted, lower-case paths of built-in files in a folder. Any thread.
  static std::vector<std::string> BuiltInNames(std::string_view folder);

  /// Downloads the bundle if necessary and counts as one of its users until `AssetBundleManager::UnloadAssetBundle`.
  /// The answer arrives exactly once, even after a failure. It arrives immediately if the bundle is here, except for
  /// atlases and pictures, which are decoded in the background. Main thread only.
  ///
  /// T is AssetData, engine::SoundClipPtr, std::shared_ptr<const engine::Template>, SpriteAtlasPtr, or
  /// std::shared_ptr<const engine::Texture> for a picture. Clips and templates are shared while their bundle is in use.
  template <class T = AssetData>
  static engine::Answer<Loaded<T>> Load(std::string bundle, std::string name);

  // --- for AssetBundleManager ---
  /// Sets the bundles that `Read` uses. Without a manager, tests and tools read the content packed next to the program.
  static void SetCatalogue(std::shared_ptr<BundleCatalogue> catalogue);
  /// Releases the clips and templates of a bundle.
  static void Forget(std::string_view bundle);
};

}  // namespace corvane
