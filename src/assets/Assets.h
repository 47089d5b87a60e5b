#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"
#include "engine/Routine.h"

namespace corvane {

class BundleCatalogue;

/// What became of a request for an asset: the thing, or why there is none.
template <class T>
struct Loaded {
  T asset{};
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

/// Assets by bundle and name, whether the bundle is built in, on this device or still to be downloaded:
///
///   const AssetData heroes = Assets::Read("gamedata", "heroes");
///   const auto theme = co_await Assets::Load<engine::SoundClipPtr>("music", "theme").Arrived();
///
/// Names are those of the files in `content/`, without folder and ending, in any letter case.
class Assets {
 public:
  /// At once, from a bundle that is here; empty when it is not or lacks the asset. Any thread.
  static AssetData Read(std::string_view bundle, std::string_view name);
  /// In order, in lower case. Any thread.
  static std::vector<std::string> Names(std::string_view bundle);

  /// What ships with the program, by its path: `ReadBuiltIn("GameData/locales")`. Any thread.
  static AssetData ReadBuiltIn(std::string_view path);
  /// The paths in that folder of what ships with the program, in order, in lower case. Any thread.
  static std::vector<std::string> BuiltInNames(std::string_view folder);

  /// Downloads the bundle when it must, and counts as one who uses it: `AssetBundleManager::UnloadAssetBundle` takes
  /// that back. The answer comes exactly once, also when loading fails, and at once when the asset is here. Main
  /// thread.
  ///
  /// T is AssetData, engine::SoundClipPtr, std::shared_ptr<const engine::Template>, SpriteAtlasPtr or, for a picture,
  /// std::shared_ptr<const engine::Texture>. Clips and templates are shared as long as their bundle is in use.
  template <class T = AssetData>
  static engine::Answer<Loaded<T>> Load(std::string bundle, std::string name);

  // --- for the manager of the bundles ---
  /// Where `Read` looks. Without a manager that is the content packed beside the program, for tests and tools.
  static void SetCatalogue(std::shared_ptr<BundleCatalogue> catalogue);
  /// Lets go of the clips and templates of a bundle.
  static void Forget(std::string_view bundle);
};

}  // namespace corvane
