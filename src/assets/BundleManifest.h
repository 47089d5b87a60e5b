#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// What one content version is made of. A bundle with variants stands there once for each: "speech.en_us".
class BundleManifest {
 public:
  struct Entry {
    std::string hash = {};
    std::uint64_t bytes = 0;
    std::vector<std::string> dependencies = {};  ///< as written: those of one level
  };
  using Entries = std::map<std::string, Entry, std::less<>>;

  BundleManifest() = default;
  explicit BundleManifest(Entries bundles) : bundles_(std::move(bundles)) {}
  /// Throws FormatError, naming the line, for a text that is no manifest: also for names and hashes that could not be
  /// those of files.
  static BundleManifest Parse(std::string_view text);
  std::string ToText() const;

  const Entries& Bundles() const { return bundles_; }
  const Entry* Find(std::string_view name) const;
  /// Of all levels, each once, without the bundle itself.
  std::vector<std::string> AllDependencies(std::string_view name) const;

  /// Lower-case letters, digits and a few signs; no path.
  static bool IsBundleName(std::string_view name);
  /// It comes as the only asset of a bundle. That is called the same, as no bundle can be, or after the platform.
  static constexpr const char* name = "AssetBundleManifest";

 private:
  Entries bundles_;
};

}  // namespace corvane
