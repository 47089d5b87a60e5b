#pragma once

#include <filesystem>
#include <string>

#include "assets/BundleManifest.h"
#include "engine/web/Web.h"

namespace corvane {

/// One bundle on its way into the cache. A download that broke off goes on where it stopped, also in the next run of
/// the program, and nothing gets into the cache whose hash is not the one of the manifest.
class BundleDownload : public Tracked {
 public:
  static constexpr const char* unfinished = ".part";  ///< what a file is called so far
  struct Order {
    std::string name;
    std::string address;
    std::filesystem::path file;
    BundleManifest::Entry expected;  ///< without a hash, anything is taken
  };
  explicit BundleDownload(Order order);
  ~BundleDownload();  ///< also ends it

  float Progress() const;  ///< from 0 to 1
  /// Empty when the file is there, else why it is not.
  const engine::Answer<std::string>& Error() const { return error_; }
  /// True if the bundle arrived, but this device has no room for it or does not let the game write.
  bool CouldNotBeStored() const { return !homeless_.empty(); }
  std::string TakeHomeless() { return std::move(homeless_); }

 private:
  engine::Routine Run();
  /// Until the reply has come, or nothing has for too long.
  engine::Routine Ask();

  Order order_;
  std::filesystem::path unfinished_;
  std::uintmax_t before_ = 0;  // what earlier attempts brought
  engine::WebCall call_;
  engine::Answer<std::string> error_;
  std::string homeless_;
};

}  // namespace corvane
