#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/AssetData.h"
#include "engine/files/Files.h"

namespace corvane {

/// One archive of assets: an index, then the assets one after the other, each compressed by itself. Immutable; any
/// thread.
class Bundle {
 public:
  /// Throws FormatError for what is not a whole bundle; the name is for messages.
  Bundle(std::string name, engine::MappedFile file);
  /// Null when there is no such file.
  static std::shared_ptr<const Bundle> Open(const std::string& name, const std::filesystem::path& file);

  const std::string& Name() const { return name_; }
  static constexpr std::size_t all = std::size_t(-1);
  /// In any letter case; empty when the bundle lacks it. Of the first `most` bytes alone, damage may go unnoticed.
  /// Throws FormatError, naming both, when it is damaged.
  AssetData Read(std::string_view asset, std::size_t most = all) const;
  /// In order, in lower case.
  std::vector<std::string> Names() const;

  enum class Packing : std::uint8_t {
    Quick,
    Small  ///< takes ten times as long: for what players download
  };
  /// Builds the file. Names are kept in lower case.
  static std::string Pack(const std::map<std::string, std::string_view>& assets, Packing packing = Packing::Quick);

 private:
  struct Place {
    std::span<const std::uint8_t> packed;
    std::size_t size;
  };
  std::string name_;
  engine::MappedFile file_;
  std::map<std::string, Place, std::less<>> places_;
};
using BundlePtr = std::shared_ptr<const Bundle>;

/// What a bundle is known by beside its name: 32 hexadecimal digits that nobody can give another content.
std::string ContentHash(std::string_view content);

}  // namespace corvane
