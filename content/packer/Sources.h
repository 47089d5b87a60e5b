#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Errors.h"

namespace corvane::content {

/// The content of a file, which is read from `content/` or created on first use. Any thread.
class SourceFile {
 public:
  explicit SourceFile(std::string data);
  /// `make` must throw Error with the file name if it fails.
  SourceFile(std::string hash, std::function<std::string()> make) : hash_(std::move(hash)), make_(std::move(make)) {}

  const std::string& Data() const;
  std::span<const std::uint8_t> Bytes() const {
    return {reinterpret_cast<const std::uint8_t*>(Data().data()), Data().size()};
  }
  /// Changes with the content.
  const std::string& Hash() const { return hash_; }

 private:
  std::string hash_;
  std::function<std::string()> make_;
  mutable std::once_flag made_;
  mutable std::string data_;
};
using SourceFilePtr = std::shared_ptr<const SourceFile>;

/// The files of `content/` by path, such as "bundles/gamedata/heroes.csv". The packing steps convert them one after
/// another, and the remaining files are packed.
class Sources {
 public:
  /// `kept` is the folder for slow results that later builds reuse.
  Sources(const std::filesystem::path& folder, std::filesystem::path kept);

  /// Returns matching paths in order. A star matches any characters including slashes: "bundles/atlas-*.png".
  std::vector<std::string> Find(std::string_view pattern) const;
  bool Has(std::string_view path) const { return files_.contains(path); }
  /// Throws KeyError if the file does not exist.
  const SourceFilePtr& Get(std::string_view path) const;
  const std::string& Read(std::string_view path) const { return Get(path)->Data(); }

  void Put(const std::string& path, std::string data);
  /// For slow work: `make` is only called if the bundle must be packed again. The file counts as changed if the hash of
  /// an input or the name of the work changes, such as "atlas 2". With `Keep::Yes`, the result is also stored for later
  /// builds.
  enum class Keep : bool { No, Yes };
  void Put(const std::string& path, std::string_view work, const std::vector<SourceFilePtr>& inputs,
           std::function<std::string()> make, Keep keep = Keep::No);
  /// Removes and returns a file that will be converted.
  SourceFilePtr Take(std::string_view path);

  /// Deletes stored results that are no longer used.
  void ForgetUnused() const;

 private:
  std::map<std::string, SourceFilePtr, std::less<>> files_;
  std::filesystem::path kept_;
  std::set<std::string> used_;
};

/// Returns the name of an asset: the last part of the path without extension.
std::string AssetName(std::string_view path);

/// Calls `work` for each number below `count` in parallel. Throws the first error at the end.
void OnAllCores(std::size_t count, const std::function<void(std::size_t)>& work);

/// Calls `work` and adds the file name to its errors.
template <class Work>
auto AboutFile(const std::string& path, const Work& work) {
  try {
    return work();
  } catch (const std::exception& error) {
    throw FormatError("content/" + path + ": " + error.what());
  }
}

}  // namespace corvane::content
