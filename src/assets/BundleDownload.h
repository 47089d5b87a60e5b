#pragma once

#include <filesystem>
#include <string>

#include "assets/BundleManifest.h"
#include "engine/web/Web.h"

namespace corvane {

/// Downloads one bundle into the cache. Interrupted downloads continue, even in the next run of the program. Only
/// content with the hash from the manifest enters the cache.
class BundleDownload : public Tracked {
 public:
  static constexpr const char* unfinished = ".part";  ///< extension of unfinished files
  struct Order {
    std::string name;
    std::string address;
    std::filesystem::path file;
    BundleManifest::Entry expected;  ///< without a hash, any content is accepted
  };
  /// While the server does not answer, one short attempt is enough. Also applies to running downloads.
  static inline bool isServerSilent = false;
  explicit BundleDownload(Order order);
  ~BundleDownload();  ///< cancels the download

  float Progress() const;  ///< 0 to 1
  /// The answer is empty after success, otherwise the reason for the failure.
  const engine::Answer<std::string>& Error() const { return error_; }
  /// True if the bundle arrived but could not be stored, because the disk is full or read-only.
  bool CouldNotBeStored() const { return !homeless_.empty(); }
  std::string TakeHomeless() { return std::move(homeless_); }
  /// True if the last attempt got no complete answer. Ignores attempts that began before this time of the process
  /// clock.
  bool WasUnansweredSince(double time) const {
    return asked_ >= time && call_.Reply().IsSet() && call_.Reply().Get().NetworkError();
  }

 private:
  engine::Routine Run();
  /// Runs until the reply is complete or no data has arrived for too long.
  engine::Routine Ask();

  Order order_;
  std::filesystem::path unfinished_;
  std::uintmax_t before_ = 0;  // bytes from earlier attempts
  engine::WebCall call_;
  double asked_ = 0;  // process clock at the start of the last attempt
  engine::Answer<std::string> error_;
  std::string homeless_;
};

}  // namespace corvane
