#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace corvane {

/// The bytes of one asset. They stay valid while any copy exists, even if the bundle is unloaded.
class AssetData {
 public:
  AssetData() = default;
  /// Keeps the text itself.
  explicit AssetData(std::string text) {
    const auto owner = std::make_shared<const std::string>(std::move(text));
    *this = {owner, {reinterpret_cast<const std::uint8_t*>(owner->data()), owner->size()}};
  }
  AssetData(std::shared_ptr<const void> owner, std::span<const std::uint8_t> bytes)
      : owner_(std::move(owner)), bytes_(bytes) {}

  explicit operator bool() const { return owner_ != nullptr; }
  std::span<const std::uint8_t> Bytes() const { return bytes_; }
  std::string_view Text() const { return {reinterpret_cast<const char*>(bytes_.data()), bytes_.size()}; }
  const std::shared_ptr<const void>& Owner() const { return owner_; }

 private:
  std::shared_ptr<const void> owner_;
  std::span<const std::uint8_t> bytes_;
};

}  // namespace corvane
