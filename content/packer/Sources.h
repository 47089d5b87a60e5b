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

/// What a file holds: read from `content/`, or made when somebody first needs it. Any thread.
class SourceFile {
 public:
  explicit SourceFile(std::string data);
  /// `make` throws Error, naming the file, when it cannot.
  SourceFile(std::string hash, std::function<std::string()> make) : hash_(std::move(hash)), make_(std::move(make)) {}

  const std::string& Data() const;
  std::span<const std::uint8_t> Bytes() const {
    return {reinterpret_cast<const std::uint8_t*>(Data().data()), Data().size()};
  }
  /// Another content has another one.
  const std::string& Hash() const { return hash_; }

 private:
  std::string hash_;
  std::function<std::string()> make_;
  mutable std::once_flag made_;
  mutable std::string data_;
};
using SourceFilePtr = std::shared_ptr<const SourceFile>;

/// The files of `content/` by path: "bundles/gamedata/heroes.csv". Steps turn some into others, one step after the
/// other, and what is there in the end is packed.
class Sources {
 public:
  /// `kept` is where slow results of earlier builds lie.
  Sources(const std::filesystem::path& folder, std::filesystem::path kept);

  /// Those that match, in order. A star stands for any number of letters, slashes too: "bundles/atlas-*.png".
  std::vector<std::string> Find(std::string_view pattern) const;
  bool Has(std::string_view path) const { return files_.contains(path); }
  /// Throws KeyError for a file that is not there.
  const SourceFilePtr& Get(std::string_view path) const;
  const std::string& Read(std::string_view path) const { return Get(path)->Data(); }

  void Put(const std::string& path, std::string data);
  /// For what takes a while: `make` is called only when the bundle has to be packed anew. The file counts as changed
  /// when an input has another hash, or the work another name: "atlas 2". A result that is kept is not even made again
  /// when only its neighbours changed.
  enum class Keep : bool { No, Yes };
  void Put(const std::string& path, std::string_view work, const std::vector<SourceFilePtr>& inputs,
           std::function<std::string()> make, Keep keep = Keep::No);
  /// Takes the file out: it becomes something else.
  SourceFilePtr Take(std::string_view path);

  /// Deletes the kept results that nobody asks for any more.
  void ForgetUnused() const;

 private:
  std::map<std::string, SourceFilePtr, std::less<>> files_;
  std::filesystem::path kept_;
  std::set<std::string> used_;
};

/// The last part of a path without its ending: what the asset is called.
std::string AssetName(std::string_view path);

/// Does `work` for every number below `count`, several at a time; then the first error is thrown.
void OnAllCores(std::size_t count, const std::function<void(std::size_t)>& work);

/// What `work` returns; its errors name the file.
template <class Work>
auto AboutFile(const std::string& path, const Work& work) {
  try {
    return work();
  } catch (const std::exception& error) {
    throw FormatError("content/" + path + ": " + error.what());
  }
}

}  // namespace corvane::content
