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

/// Manages the content bundles of the current version: their list, their download and their use. `Assets` reads their
/// content. Names of bundles ignore case and omit the variant. Main thread only.
class AssetBundleManager : public IService, public Tracked {
 public:
  AssetBundleManager();
  void OnDestroy() override;

  // --- start ---
  struct StartUp {
    std::string assetServerURL;  ///< ends with a slash
    std::int32_t cacheResetVersion = 0;
    bool shouldOfferToEnableFullDownloads = false;
    std::string buildVersion;
    std::vector<std::string> initialBundleDownloads;  ///< bundles that a first start needs
    std::int32_t assetBundleVersion = 0;
    std::function<void(std::int32_t megabytes)> onDownloadScreenRequested;
    std::function<void(float overallProgress, const std::string& text)> progressCallback;
  };
  struct StartUpFailure {
    AssetBundleManagerStatus statusCode;
    std::string failedReason;  ///< localised
  };
  /// Loads the list of bundles and downloads those that the start needs, or all if the player agreed. The answer
  /// arrives once. It is empty if the bundles can be used.
  engine::Answer<std::optional<StartUpFailure>> InitializeAssetBundleManager(StartUp start);
  bool Initialized() const { return initialized_; }
  bool HasLoadedManifest() const { return catalogue_ != nullptr; }
  bool AllAssetBundlesCached() const { return allCached_; }

  // The player's decision about downloads.
  bool hasUserPermissionToDownload = false;
  bool userDeniedFullDownload = false;
  static inline bool userRequestedToClearCache = false;  ///< takes effect at the next start
  static bool ShouldRequestFullDownload();
  static void SetShouldRequestFullDownload(bool should);

  /// The preferred variants, best first. Changes take effect at the next start.
  static const std::vector<std::string> DEFAULT_ACTIVE_VARIANTS;
  std::vector<std::string> ActiveVariants;

  // --- bundles ---
  using OnBundleReady = std::function<void(const BundlePtr& bundle, const std::string& error)>;
  /// Downloads the bundle and its dependencies and counts one more user. Calls back exactly once, with null on failure.
  void LoadAssetBundle(std::string_view name, OnBundleReady callback = nullptr);
  /// Returns null if the bundle is not loaded or one of its dependencies is still loading.
  BundlePtr GetLoadedAssetBundle(std::string_view name) const;
  /// Removes one user. Assets that were already read stay valid.
  void UnloadAssetBundle(std::string_view name);
  /// Unloads bundles without users.
  void UnloadUnusedAssets();
  /// Unloads all bundles and deletes their files.
  void ClearBundleCache();

  /// True if the bundle can be downloaded. Built-in bundles are not in the catalogue.
  bool IsInCatalogue(std::string_view name) const { return initialized_ && catalogue_->Manifest().Find(NameOf(name)); }
  /// Changes with the bundle's content. Empty for unknown bundles.
  std::string GetAssetBundleHash(std::string_view name) const;

  // --- progress of downloads, from 0 to 1 ---
  float GetAverageAssetBundleDownloadProgress() const;
  /// Includes dependencies. -1 after a failure.
  float GetAssetBundleDownloadProgressForAssetBundleName(std::string_view name) const;
  bool IsLoadingAssets() const;

  /// After a download without an answer, others fail at once for ten seconds, and later ones soon. Otherwise a battle
  /// with many missing bundles would load for many minutes. Must be called when the player wants to try again and after
  /// an outage.
  static void ForgetSilence();
  /// Downloads do not wait long for an answer until the next success or call of `ForgetSilence`. For battles, which go
  /// on without a connection.
  static void ExpectSilence() { BundleDownload::isServerSilent = true; }

 private:
  /// A requested bundle: downloading, loaded or failed.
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

  /// New downloads fail at once until this time of the process clock. Older downloads cannot extend it.
  static inline double silentUntil_ = 0;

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

  // These functions are in AssetBundleStart.cpp.
  engine::Routine Start(StartUp start);
  void EndStart();
  engine::RoutineOf<std::optional<StartUpFailure>> Prepare(const StartUp& start);
  engine::RoutineOf<bool> LoadManifest(const StartUp& start);
  void DeleteOutdated() const;
  /// Returns the missing bundles among these and their dependencies.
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
