#include "assets/AssetBundleManager.h"

#include <algorithm>

#include "assets/Assets.h"
#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"

namespace corvane {

using engine::Files;
using engine::Preferences;

const std::vector<std::string> AssetBundleManager::DEFAULT_ACTIVE_VARIANTS = {"hd"};

bool AssetBundleManager::ShouldRequestFullDownload() { return Preferences::GetInt("ShouldRequestFullDownload") > 0; }
void AssetBundleManager::SetShouldRequestFullDownload(bool should) {
  Preferences::SetInt("ShouldRequestFullDownload", should);
}

/// From now on only downloaded bundles are used, not the packed ones.
AssetBundleManager::AssetBundleManager() { Assets::SetCatalogue(nullptr); }

void AssetBundleManager::OnDestroy() {
  EndStart();
  Abort("Assetbundle manager is being destroyed. Request aborted");
  Assets::SetCatalogue(nullptr);
}

// --- loading ---

std::vector<std::string> AssetBundleManager::DependenciesOf(std::string_view bundle) const {
  std::vector<std::string> names = catalogue_->Manifest().AllDependencies(bundle);
  for (std::string& name : names) name = catalogue_->RemapVariantName(name);
  return names;
}

std::unique_ptr<BundleDownload> AssetBundleManager::Download(const std::string& bundle) const {
  return std::make_unique<BundleDownload>(BundleDownload::Order{.name = bundle,
                                                                .address = baseDownloadingURL_ + bundle,
                                                                .file = catalogue_->FileOf(bundle),
                                                                .expected = *catalogue_->Manifest().Find(bundle)});
}

void AssetBundleManager::LoadAssetBundle(std::string_view name, OnBundleReady callback) {
  if (!callback) callback = [](const auto&, const auto&) {};
  if (!initialized_) {
    Logger::Warning(
        "AssetBundleManager - AssetBundleManager has not finished Initializing yet, wait before loading the asset "
        "bundle)",
        Logger::LocalAndRemote, {{"assetBundle", std::string(name)}});
    return callback(nullptr, "The content bundles are not ready yet");
  }
  const std::string bundle = NameOf(name);
  if (!catalogue_->Manifest().Find(bundle)) return callback(nullptr, "There is no bundle '" + bundle + "'");

  const auto known = bundles_.find(bundle);
  const bool usedBefore = known != bundles_.end() && known->second.error.empty();
  Waiting& waiting = waiting_.emplace_back(bundle, DependenciesOf(bundle), std::move(callback));
  Use(bundle);
  // Count dependencies only on the bundle's first use.
  for (const std::string& dependency : waiting.dependencies)
    if (!usedBefore || !bundles_[dependency].bundle) Use(dependency);
  AnswerWaiting();
}

/// Requests that join a running download count as one user together with the first request.
void AssetBundleManager::Use(const std::string& bundle) {
  Loading& loading = bundles_[bundle];
  if (loading.bundle) {
    ++loading.references;
  } else if (!loading.download) {
    loading.error.clear();
    loading.bundle = catalogue_->Open(bundle);
    loading.references = 1;
    if (loading.bundle) return;
    if (Clock::Seconds() < silentUntil_) {
      loading.error = "The content server did not answer other requests";
      return;
    }
    loading.download = Download(bundle);
    if (!step_) step_ = engine::Driver::Current().OnStep(engine::Phase::Update, [this] { Step(); });
  }
}

void AssetBundleManager::ForgetSilence() {
  silentUntil_ = Clock::Seconds();
  BundleDownload::isServerSilent = false;
}

void AssetBundleManager::Step() {
  if (waiting_.empty() && !IsLoadingAssets()) return;
  for (auto& [name, loading] : bundles_)
    if (loading.download && loading.download->Error().IsSet()) Settle(name, loading);
  AnswerWaiting();
}

void AssetBundleManager::Settle(const std::string& bundle, Loading& loading) {
  const auto download = std::exchange(loading.download, nullptr);
  loading.error = download->Error().Get();
  constexpr double pause = 10;
  if (loading.error.empty()) {
    BundleDownload::isServerSilent = false;
  } else if (download->WasUnansweredSince(silentUntil_)) {
    silentUntil_ = Clock::Seconds() + pause;
    BundleDownload::isServerSilent = true;
  }
  if (loading.error.empty() && !(loading.bundle = catalogue_->Open(bundle)))
    loading.error = bundle + " is not a valid asset bundle.";
  if (download->CouldNotBeStored()) {
    Logger::Warning("Cannot store a bundle", Logger::LocalAndRemote, {{"error", loading.error}});
    loading.bundle = catalogue_->Hold(bundle, download->TakeHomeless());
    loading.error.clear();
  }
  if (!loading.error.empty())
    Logger::Error("Error downloading asset bundle", Logger::LocalAndRemote, {{"errorMessage", loading.error}});
}

/// Must be the last action of a step: a callback may load more bundles or destroy this manager.
void AssetBundleManager::AnswerWaiting() {
  std::list<Waiting> ready;
  const auto settled = [this](const std::string& name) { return bundles_[name].IsSettled(); };
  for (auto next = waiting_.begin(); next != waiting_.end();) {
    const auto one = next++;
    if (settled(one->bundle) && std::ranges::all_of(one->dependencies, settled))
      ready.splice(ready.end(), waiting_, one);
  }
  std::vector<std::function<void()>> answers;
  for (Waiting& waiting : ready)
    answers.push_back([callback = std::move(waiting.callback), bundle = bundles_[waiting.bundle].bundle,
                       error = bundles_[waiting.bundle].error] { callback(bundle, error); });
  for (const auto& answer : answers) Logger::Guard(answer);
}

void AssetBundleManager::Abort(const std::string& reason) {
  bundles_.clear();
  for (const Waiting& waiting : std::exchange(waiting_, {})) Logger::Guard([&] { waiting.callback(nullptr, reason); });
}

BundlePtr AssetBundleManager::GetLoadedAssetBundle(std::string_view name) const {
  if (!catalogue_) return nullptr;
  const std::string bundle = NameOf(name);
  const auto loading = bundles_.find(bundle);
  if (loading == bundles_.end()) return nullptr;
  for (const std::string& dependency : DependenciesOf(bundle))
    if (const auto other = bundles_.find(dependency); other == bundles_.end() || !other->second.IsSettled())
      return nullptr;
  return loading->second.bundle;
}

void AssetBundleManager::UnloadAssetBundle(std::string_view name) {
  if (name.empty())
    Logger::Warning("AssetBundleManager: Request to unload null AssetBundle name", Logger::LocalAndRemote);
  else if (GetLoadedAssetBundle(name))
    --bundles_[NameOf(name)].references;
}

void AssetBundleManager::UnloadUnusedAssets() {
  std::erase_if(bundles_, [](const auto& entry) {
    const auto& [name, loading] = entry;
    if (!loading.bundle || loading.references > 0) return false;
    Assets::Forget(name);
    return true;
  });
  if (catalogue_) catalogue_->CloseAll();
}

void AssetBundleManager::ClearBundleCache() {
  Abort("Clearing cache, aborting bundle loading");
  if (catalogue_) catalogue_->CloseAll();
  for (const std::string& file : Files::List(CacheFolder())) Files::Delete(CacheFolder() / file);
}

std::string AssetBundleManager::GetAssetBundleHash(std::string_view name) const {
  return IsInCatalogue(name) ? catalogue_->Manifest().Find(NameOf(name))->hash : "";
}

// --- progress ---

bool AssetBundleManager::IsLoadingAssets() const {
  return std::ranges::any_of(bundles_, [](const auto& entry) { return entry.second.download != nullptr; });
}

float AssetBundleManager::GetAverageAssetBundleDownloadProgress() const {
  float sum = 0, count = 0;
  for (const auto& [name, loading] : bundles_)
    if (loading.download) {
      sum += loading.download->Progress();
      ++count;
    }
  return count > 0 ? sum / count : 0;
}

float AssetBundleManager::GetAssetBundleDownloadProgressForAssetBundleName(std::string_view name) const {
  return IsInCatalogue(name) ? ProgressOf(NameOf(name), {}) : 0;
}

float AssetBundleManager::ProgressOf(const std::string& bundle, std::vector<std::string> above) const {
  float sum = 1, count = 1;
  if (!catalogue_->IsHere(bundle)) {
    const auto loading = bundles_.find(bundle);
    if (loading == bundles_.end()) return 0;
    if (!loading->second.download) return loading->second.error.empty() ? 0.0f : -1.0f;
    sum = loading->second.download->Progress();
  }
  above.push_back(bundle);
  for (const std::string& dependency : catalogue_->Manifest().Find(bundle)->dependencies) {
    const std::string other = catalogue_->RemapVariantName(dependency);
    if (!catalogue_->Manifest().Find(other) || std::ranges::count(above, other)) continue;
    const float progress = ProgressOf(other, above);
    if (progress <= 0 || progress >= 1) continue;  // finished and waiting downloads say nothing about the speed
    sum += progress;
    ++count;
  }
  return sum / count;
}

}  // namespace corvane
