#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"
#include "engine/Routine.h"

namespace corvane {

/// What became of a request for an asset: the thing, or why there is none.
template <class T>
struct Loaded {
  T asset{};
  std::string error;
  explicit operator bool() const { return error.empty(); }
};

/// Assets by bundle and name, whether the bundle is built in, cached or still to be downloaded:
///
///   const AssetData heroes = Assets::Read("gamedata", "heroes");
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

  /// Downloads the bundle when it must. The answer comes exactly once, also when loading fails. Main thread.
  static engine::Answer<Loaded<AssetData>> Load(std::string bundle, std::string name);
};

}  // namespace corvane
