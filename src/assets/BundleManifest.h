#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace corvane {

/// The list of bundles of one content version. Each variant has its own entry, such as "speech.en_us".
class BundleManifest {
 public:
  struct Entry {
    std::string hash = {};
    std::uint64_t bytes = 0;
    std::vector<std::string> dependencies = {};  ///< direct dependencies only
  };
  using Entries = std::map<std::string, Entry, std::less<>>;

  BundleManifest() = default;
  explicit BundleManifest(Entries bundles) : bundles_(std::move(bundles)) {}
  /// Throws FormatError if the text is invalid, or if a name or hash could not be part of a file name.
  static BundleManifest Parse(std::string_view text);
  std::string ToText() const;

  const Entries& Bundles() const { return bundles_; }
  const Entry* Find(std::string_view name) const;
  /// Includes indirect dependencies, but not the bundle itself.
  std::vector<std::string> AllDependencies(std::string_view name) const;

  /// Names contain lower-case letters, digits and a few signs, but no path.
  static bool IsBundleName(std::string_view name);
  /// The manifest is the only asset of a bundle with this name or the platform's name. No other bundle can have this
  /// name.
  static constexpr const char* name = "AssetBundleManifest";

 private:
  Entries bundles_;
};

}  // namespace corvane
