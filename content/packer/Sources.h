#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace corvane::content {

/// The files of `content/` by path: "bundles/gamedata/heroes.csv". Steps turn some into others, one step after the
/// other, and what is there in the end is packed.
class Sources {
 public:
  /// `kept` is where results of earlier builds lie.
  Sources(const std::filesystem::path& folder, std::filesystem::path kept);

  /// Those that match, in order. A star stands for any number of letters, slashes too: "bundles/atlas-*.png".
  std::vector<std::string> Find(std::string_view pattern) const;
  bool Has(std::string_view path) const { return files_.contains(path); }
  /// Throws KeyError for a file that is not there.
  const std::string& Read(std::string_view path) const;

  void Put(std::string path, std::string data) { files_.insert_or_assign(std::move(path), std::move(data)); }
  void Remove(std::string_view path) { files_.erase(files_.find(path)); }

  /// For work that takes long: what `make` returned in an earlier build for the same inputs, or else returns now. A
  /// change in what it does must show in its name: "picture 2".
  /// Several threads may ask at a time.
  std::string Once(std::string_view name, const std::vector<std::string_view>& inputs,
                   const std::function<std::string()>& make);
  /// Forgets the results that this build did not ask for.
  void ForgetUnused() const;

 private:
  std::map<std::string, std::string, std::less<>> files_;
  std::filesystem::path kept_;
  std::set<std::string> used_;
  std::mutex usedMutex_;
};

/// The last part of a path without its ending: what the asset is called.
std::string AssetName(std::string_view path);

}  // namespace corvane::content
