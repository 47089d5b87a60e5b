#include <algorithm>
#include <set>

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "assets/BundleNames.h"
#include "assets/events.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"

namespace corvane {

using engine::Files;
using engine::Preferences;
using Status = AssetBundleManagerStatus;
using Failure = AssetBundleManager::StartUpFailure;

namespace {

constexpr std::size_t downloadsAtATime = 4;

std::string Localized(std::string_view key, std::initializer_list<FormatArgument> arguments = {}) {
  LocalizationService* texts = Services::Find<LocalizationService>();
  return texts ? texts->GetLocalizedString(key, arguments) : std::string(key);
}

void Report(const AssetBundleManager::StartUp& start, float progress, const std::string& text) {
  if (start.progressCallback) start.progressCallback(progress, text);
}

/// Returns the version for which this build last cleared the cache. The preference contains "build:version".
std::int32_t GetLastCacheResetVersion(const std::string& buildVersion) {
  const std::string stored = Preferences::GetString("LastCacheResetVersion");
  const auto parts = SplitAll(stored, ':');
  return parts.size() > 1 && parts[0] == buildVersion ? ParseInteger<std::int32_t>(parts[1]).value_or(0) : 0;
}

}  // namespace

engine::Answer<std::optional<Failure>> AssetBundleManager::InitializeAssetBundleManager(StartUp start) {
  EndStart();
  initialized_ = allCached_ = false;
  ForgetSilence();
  Abort("The content bundles are loaded anew");
  baseDownloadingURL_ = start.assetServerURL;
  catalogue_ = nullptr;
  Assets::SetCatalogue(nullptr);
  if (GetLastCacheResetVersion(start.buildVersion) < start.cacheResetVersion) {
    ClearBundleCache();
    Preferences::SetString("LastCacheResetVersion", start.buildVersion + ':' + std::to_string(start.cacheResetVersion));
  }
  started_ = {};
  const auto answer = started_;
  start_ = engine::Run(Start(std::move(start)), this);
  return answer;
}

/// Every start must end here, so that its caller gets an answer.
void AssetBundleManager::EndStart() {
  if (!start_.Running()) return;
  start_.Stop();
  started_.Set(Failure{Status::CDN_SERVICE_UNAVAILABLE, Localized("bundles_unableToReachCDN")});
}

engine::Routine AssetBundleManager::Start(StartUp start) {
  std::optional<Failure> failure;
  try {
    failure = co_await Prepare(start);
  } catch (const engine::StorageError& error) {
    Logger::Exception(error, "Cannot store the content bundles", Logger::LocalAndRemote);
    failure = Failure{Status::INSUFFICIENT_SPACE, Localized("bundles_insufficientSpace")};
  } catch (const std::exception& error) {
    Logger::Exception(error, "Cannot prepare the content bundles", Logger::LocalAndRemote);
    failure = Failure{Status::CDN_SERVICE_UNAVAILABLE, Localized("bundles_unableToReachCDN")};
  }
  initialized_ = !failure;
  if (initialized_) {
    Assets::SetCatalogue(catalogue_);
    // Only now, because loads interrupted by this start have failed by now and can be forgotten.
    EventManager::Fire(AssetBundlesReset());
  }
  started_.Set(failure);
}

engine::RoutineOf<std::optional<Failure>> AssetBundleManager::Prepare(const StartUp& start) {
  Report(start, 0, Localized("bundles_checkingForNew"));
  if (std::exchange(userRequestedToClearCache, false)) ClearBundleCache();
  if (!co_await LoadManifest(start))
    co_return Failure{Status::CDN_SERVICE_UNAVAILABLE, Localized("bundles_unableToReachCDN")};

  // These bundles are needed at once, so check them now. Damaged ones are deleted and downloaded with the missing ones.
  for (const std::string& name : start.initialBundleDownloads) catalogue_->Open(NameOf(name));
  std::vector<std::string> names;
  for (const auto& [name, entry] : catalogue_->Manifest().Bundles()) names.push_back(name);
  const std::vector<std::string> all = FindMissing(names);
  std::vector<std::string> wanted = FindMissing(start.initialBundleDownloads);
  if (!wanted.empty()) hasUserPermissionToDownload = true;
  const auto wantsMore = [this](bool missing) {
    return ShouldRequestFullDownload() && !userDeniedFullDownload && missing;
  };
  const Failure needsPermission{Status::FULL_DOWNLOAD_PERMISSION_REQUIRED,
                                Localized("bundles_fullDownloadPermissionRequired")};
  if (wantsMore(!all.empty()) && !hasUserPermissionToDownload) co_return needsPermission;
  if (start.shouldOfferToEnableFullDownloads && !ShouldRequestFullDownload())
    co_return Failure{Status::FULL_DOWNLOADING_ENABLE_REQUEST_REQUIRED,
                      Localized("bundles_fullDownloadingEnableRequest")};

  if (wanted.empty() && !userDeniedFullDownload && hasUserPermissionToDownload) wanted = all;
  const bool complete = co_await DownloadAll(start, wanted);
  hasUserPermissionToDownload = false;
  if (!complete) co_return Failure{Status::CDN_SERVICE_UNAVAILABLE, Localized("bundles_unableToReachCDN")};
  allCached_ = FindMissing(names).empty();
  if (wantsMore(!allCached_)) co_return needsPermission;
  co_return std::nullopt;
}

engine::RoutineOf<bool> AssetBundleManager::LoadManifest(const StartUp& start) {
  const std::string name(GetPlatformName());
  const std::filesystem::path file = CacheFolder() / BundleManifest::name;
  BundleDownload download({name, baseDownloadingURL_ + name, file, {}});
  const std::string error = co_await download.Error().Arrived();
  try {
    BundlePtr list;
    if (download.CouldNotBeStored())  // the other bundles may already be here
      list = std::make_shared<const Bundle>(name, engine::MappedFile::InMemory(download.TakeHomeless()));
    else if (error.empty())
      list = Bundle::Open(name, file);
    else
      throw Error(error);
    if (!list) throw Error("The list of bundles was deleted");
    auto manifest = BundleManifest::Parse(list->Read(BundleManifest::name).Text());
    catalogue_ = std::make_shared<BundleCatalogue>(std::move(manifest), ActiveVariants, CacheFolder(),
                                                   BundleCatalogue::FileNames::WithHash);
  } catch (const Error& unusable) {
    Logger::Error("Unable to reach CDN due to error", Logger::LocalAndRemote, {{"error", unusable.what()}});
    co_return false;
  }
  Preferences::SetInt("AssetBundleVersion", start.assetBundleVersion);
  DeleteOutdated();
  co_return true;
}

/// Keeps the current version of each bundle, its unfinished download, and the list of bundles, which another run of the
/// program may be reading.
void AssetBundleManager::DeleteOutdated() const {
  std::set<std::string> current{BundleManifest::name};
  for (const auto& [name, entry] : catalogue_->Manifest().Bundles()) {
    const std::string file = catalogue_->FileOf(name).filename();
    current.insert({file, file + BundleDownload::unfinished});
  }
  for (const std::string& file : Files::List(CacheFolder()))
    if (!current.contains(file)) Files::Delete(CacheFolder() / file);
}

std::vector<std::string> AssetBundleManager::FindMissing(const std::vector<std::string>& names) const {
  std::vector<std::string> missing;
  const auto add = [&](const std::string& bundle) {
    if (!catalogue_->IsHere(bundle) && !std::ranges::count(missing, bundle)) missing.push_back(bundle);
  };
  for (const std::string& name : names) {
    const std::string bundle = NameOf(name);
    if (!catalogue_->Manifest().Find(bundle)) continue;
    add(bundle);
    for (const std::string& dependency : DependenciesOf(bundle)) add(dependency);
  }
  return missing;
}

engine::RoutineOf<bool> AssetBundleManager::DownloadAll(const StartUp& start, const std::vector<std::string>& bundles) {
  const auto sizeOf = [this](const std::string& bundle) {  // megabytes
    return static_cast<float>(catalogue_->Manifest().Find(bundle)->bytes) / 1e6f;
  };
  [[maybe_unused]] const auto awake = engine::Device::KeepAwake();
  float total = 0, done = 0, shown = 0;
  for (const std::string& bundle : bundles) total += sizeOf(bundle);
  if (start.onDownloadScreenRequested) start.onDownloadScreenRequested(TruncateToInt32(total));

  struct Part {
    float size;
    std::unique_ptr<BundleDownload> download;
  };
  std::vector<Part> parts;
  for (auto next = bundles.begin(); next != bundles.end() || !parts.empty();) {
    for (; parts.size() < downloadsAtATime && next != bundles.end(); ++next)
      parts.push_back({sizeOf(*next), Download(*next)});
    float megabytes = done;
    for (const Part& part : parts) megabytes += part.size * part.download->Progress();
    shown = std::max(shown, megabytes);
    Report(start, total > 0 ? std::min(megabytes / total, 0.99f) : 0,
           Localized("bundles_downloadingProgress", {shown, total}));
    co_await engine::NextFrame();

    for (const Part& part : parts) {
      if (!part.download->Error().IsSet()) continue;
      if (const std::string& error = part.download->Error().Get(); !error.empty()) {
        if (part.download->CouldNotBeStored()) throw engine::StorageError(error);
        Logger::Error("Failed to download initial bundles", Logger::LocalAndRemote, {{"error", error}});
        co_return false;
      }
      done += part.size;
    }
    std::erase_if(parts, [](const Part& part) { return part.download->Error().IsSet(); });
  }
  co_return true;
}

}  // namespace corvane
