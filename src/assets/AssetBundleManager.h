#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/BundleCatalogue.h"
#include "assets/BundleDownload.h"
#include "engine/files/Files.h"
#include "foundation/Services.h"
#include "foundation/TextTools.h"

namespace corvane {

enum class AssetBundleManagerStatus : std::int32_t {
  INSUFFICIENT_SPACE,
  CDN_SERVICE_UNAVAILABLE,
  FULL_DOWNLOAD_PERMISSION_REQUIRED,
  FULL_DOWNLOADING_ENABLE_REQUEST_REQUIRED,
};

/// The content bundles of the current version: which there are, which are on this device, and how the others get here.
/// `Assets` gives what is in them. Names of bundles come in any letter case and without variant. Main thread only.
class AssetBundleManager : public IService, public Tracked {
 public:
  AssetBundleManager();
  void OnDestroy() override;

  // --- the start ---
  struct StartUp {
    std::string assetServerURL;  ///< with a slash at the end
    std::int32_t cacheResetVersion = 0;
    bool shouldOfferToEnableFullDownloads = false;
    std::string buildVersion;
    std::vector<std::string> initialBundleDownloads;  ///< what a first start needs
    std::int32_t assetBundleVersion = 0;
    std::function<void(std::int32_t megabytes)> onDownloadScreenRequested;
    std::function<void(float overallProgress, const std::string& text)> progressCallback;
  };
  struct StartUpFailure {
    AssetBundleManagerStatus statusCode;
    std::string failedReason;  ///< localised
  };
  /// Learns what bundles there are and downloads those that a start needs, or all of them when the player wants that.
  /// The answer comes once: nothing when the bundles can be used.
  engine::Answer<std::optional<StartUpFailure>> InitializeAssetBundleManager(StartUp start);
  bool Initialized() const { return initialized_; }
  bool HasLoadedManifest() const { return catalogue_ != nullptr; }
  bool AllAssetBundlesCached() const { return allCached_; }

  // What the player said to downloads.
  bool hasUserPermissionToDownload = false;
  bool userDeniedFullDownload = false;
  static inline bool userRequestedToClearCache = false;  ///< the next start does it
  static bool ShouldRequestFullDownload();
  static void SetShouldRequestFullDownload(bool should);

  /// Which variants are wanted, the best first; taken over at the next start.
  static const std::vector<std::string> DEFAULT_ACTIVE_VARIANTS;
  std::vector<std::string> ActiveVariants;

  // --- bundles ---
  using OnBundleReady = std::function<void(const BundlePtr& bundle, const std::string& error)>;
  /// Gets the bundle here with all that it depends on, and counts one more who uses it. The callback comes exactly
  /// once, with null when it failed.
  void LoadAssetBundle(std::string_view name, OnBundleReady callback = nullptr);
  /// Null unless it was loaded with all that it depends on.
  BundlePtr GetLoadedAssetBundle(std::string_view name) const;
  /// One less who uses it. What was taken out of it stays usable.
  void UnloadAssetBundle(std::string_view name);
  /// Forgets the bundles that nobody uses any more.
  void UnloadUnusedAssets();
  /// Forgets every bundle and deletes their files.
  void ClearBundleCache();

  /// Whether there is a bundle of that name to be loaded; others may be built in.
  bool IsInCatalogue(std::string_view name) const { return initialized_ && catalogue_->Manifest().Find(NameOf(name)); }
  /// Changes with the content of the bundle; empty when there is none.
  std::string GetAssetBundleHash(std::string_view name) const;

  // --- progress of downloads, from 0 to 1 ---
  float GetAverageAssetBundleDownloadProgress() const;
  /// With what it depends on; -1 after it failed.
  float GetAssetBundleDownloadProgressForAssetBundleName(std::string_view name) const;
  bool IsLoadingAssets() const;

 private:
  /// A bundle that was asked for: on its way, here, or failed.
  struct Loading {
    std::unique_ptr<BundleDownload> download;
    BundlePtr bundle;
    std::int32_t references = 0;
    std::string error;
    bool IsSettled() const { return bundle || !error.empty(); }
  };
  struct Waiting {
    std::string bundle;
    std::vector<std::string> dependencies;
    OnBundleReady callback;
  };

  static std::filesystem::path CacheFolder() { return engine::Files::DataFolder() / "bundles"; }
  std::string NameOf(std::string_view name) const { return catalogue_->RemapVariantName(LowerCase(name)); }
  std::vector<std::string> DependenciesOf(std::string_view bundle) const;
  float ProgressOf(const std::string& bundle, std::vector<std::string> above) const;
  std::unique_ptr<BundleDownload> Download(const std::string& bundle) const;
  void Use(const std::string& bundle);
  void Settle(const std::string& bundle, Loading& loading);
  void Step();
  void AnswerWaiting();
  void Abort(const std::string& reason);

  // The start: in AssetBundleStart.cpp.
  engine::Routine Start(StartUp start);
  void EndStart();
  engine::RoutineOf<std::optional<StartUpFailure>> Prepare(const StartUp& start);
  engine::RoutineOf<bool> LoadManifest(const StartUp& start);
  void DeleteOutdated() const;
  /// What is not here of those bundles and all that they depend on.
  std::vector<std::string> FindMissing(const std::vector<std::string>& names) const;
  engine::RoutineOf<bool> DownloadAll(const StartUp& start, const std::vector<std::string>& bundles);

  std::string baseDownloadingURL_;
  std::shared_ptr<BundleCatalogue> catalogue_;
  bool initialized_ = false;
  bool allCached_ = false;
  engine::RoutineHandle start_;
  engine::Answer<std::optional<StartUpFailure>> started_;

  std::map<std::string, Loading, std::less<>> bundles_;
  std::list<Waiting> waiting_;
  std::shared_ptr<void> step_;
};

}  // namespace corvane
