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

/// An archive with an index and individually compressed assets. Immutable. Any thread.
class Bundle {
 public:
  /// Throws FormatError if the file is not a complete bundle. The name is for messages.
  Bundle(std::string name, engine::MappedFile file);
  /// Returns null if the file does not exist.
  static std::shared_ptr<const Bundle> Open(const std::string& name, const std::filesystem::path& file);

  const std::string& Name() const { return name_; }
  static constexpr std::size_t all = std::size_t(-1);
  /// Ignores the case of the name. Returns empty data if the asset is missing. Throws FormatError with both names if it
  /// is damaged; damage may stay unnoticed if only the first `most` bytes are read.
  AssetData Read(std::string_view asset, std::size_t most = all) const;
  /// Returns sorted, lower-case names.
  std::vector<std::string> Names() const;

  enum class Packing : std::uint8_t {
    Quick,
    Small  ///< ten times slower; for published content
  };
  /// Creates the file. Converts names to lower case.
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

/// Returns a cryptographic hash as 32 hexadecimal digits.
std::string ContentHash(std::string_view content);

}  // namespace corvane
