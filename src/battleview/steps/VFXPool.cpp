/*
 * Keeps a loaded template and a queue of prepared copies for each effect path, so that effects can
 * appear without waiting. CacheAndPoolVFX loads the template, CreatePooledVFX fills the queue, and
 * GetPooledVFXInstance takes copies from its front or builds a new one when none is left. Copies
 * that were handed out do not return to the queue. An entry without a template marks a load that
 * is still in progress.
 */
#include "battleview/steps/VFXPool.h"

#include "assets/Assets.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityHitData.h"
#include "battle/flow/BattleHost.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterXML.h"
#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"

namespace corvane {

// Destroys only the copies still waiting in the queues, since those handed out belong to their
// callers.
VFXPool::~VFXPool() {
  for (const auto& [path, effect] : effects_)
    for (const auto& copy : effect.ready)
      if (copy) copy->Destroy();
}

// Takes the second and the last part and ignores folders between them: "vfx\a\b\c" gives "a" and
// "c". With two parts, both results are the second one.
std::pair<std::string, std::string> VFXPool::GetVFXBundleAndAssetFromPath(std::string_view path) {
  const std::vector<std::string_view> parts = Split(path, '\\');
  if (parts.size() < 2) return {};
  return {std::string(parts[1]), std::string(parts.back())};
}

engine::SceneObject* VFXPool::getVFXInstance(const std::string& path) {
  engine::SceneObject* copy = GetPooledVFXInstance(path);
  if (copy) copy->SetActive(true);
  return copy;
}

engine::SceneObject* VFXPool::GetPooledVFXInstance(const std::string& path) try {
  if (path.empty() || !space_) return nullptr;
  auto found = effects_.find(path);
  if (found == effects_.end()) {
    if (path.find("_celebrate") == path.npos && !BattleHost::Current().IsLowQualityDevice())
      Logger::Warning("VFX not precached", Logger::LocalAndRemote, {{"vfxpath", path}});
    // The lookup afterwards relies on the routine having reached its first wait, by which time it
    // has added the entry. No entry means that the path was invalid or the load has already
    // failed.
    engine::Run(CacheAndPoolVFX(path, 1), this);
    found = effects_.find(path);
    if (found == effects_.end()) {
      Logger::Error("Failed to cacheAndPoolVFX", Logger::LocalAndRemote, {{"path", path}});
      return nullptr;
    }
  }
  Effect& effect = found->second;
  // A waiting copy may have been destroyed in the meantime. Its reference is then null and is
  // dropped here.
  while (!effect.ready.empty()) {
    const engine::Ref<engine::SceneObject> copy = effect.ready.front();
    effect.ready.pop_front();
    if (copy) return copy.Get();
  }
  return effect.look ? &engine::Templates::Build(*effect.look, space_.Get())
                     : &engine::SceneObject::Create("VfxLoading", space_.Get());
} catch (const std::exception& error) {
  Logger::Error("Failed to get pooled vfx", Logger::LocalAndRemote, {{"path", path}, {"exception", error.what()}});
  return nullptr;
}

engine::Routine VFXPool::CacheAndPoolVFX(std::string path, int count) {
  // An existing entry ends the call even while it is loading, so a second call with a higher count
  // adds no copies.
  if (path.empty() || effects_.contains(path)) co_return;
  const auto [bundle, asset] = GetVFXBundleAndAssetFromPath(path);
  if (bundle.empty() || asset.empty()) {
    Logger::Warning("Unable to resolve asset bundle and asset name from vfx path: ", Logger::LocalAndRemote,
                    {{"vfxPath", path}});
    co_return;
  }
  // Added before the wait, so that further requests for this path do not load it again.
  effects_[path];
  const auto loaded = co_await Assets::Load<std::shared_ptr<const engine::Template>>(bundle, asset).Arrived();
  if (!loaded) {
    Logger::Warning("Failed to load vfx from asset bundle", Logger::LocalOnly,
                    {{"assetName", asset}, {"assetBundle", bundle}});
    // Without this, the empty entry would look like a load in progress and block every later
    // attempt.
    effects_.erase(path);
    co_return;
  }
  effects_[path].look = loaded.asset;
  CreatePooledVFX(path, count);
}

void VFXPool::CreatePooledVFX(const std::string& path, int count) {
  if (count < 1 || !space_) return;
  const auto found = effects_.find(path);
  if (found == effects_.end() || !found->second.look)
    return Logger::Warning("AddPooledVFXInstance could not find VFX", Logger::LocalAndRemote, {{"vfxpath", path}});
  auto& [look, ready] = found->second;
  // Tops up the queue instead of adding to it: with 2 copies ready and a count of 5, it builds 3.
  while (ready.size() < static_cast<std::size_t>(count))
    ready.emplace_back(&engine::Templates::Build(*look, space_.Get()));
}

engine::Routine VFXPool::precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count) {
  std::vector<std::string> paths;
  // Collects the paths of visual blocks and leaves out the material ones.
  const auto add = [&paths](const auto& blocks) {
    for (const auto& block : blocks)
      if (const auto* visual = dynamic_cast<const VFXDataBlock*>(block.get());
          visual && !dynamic_cast<const MaterialVFXDataBlock*>(visual))
        paths.push_back(visual->name);  // empty if it only shakes the camera
  };
  for (const auto& ability : unit->Abilities) {
    const PreparedAbility& rules = ability->rules();
    if (const AbilityBaseDamager* damager = rules.damager())
      for (const auto& hit : damager->hitFX) {
        add(hit->LaunchVFXData);
        add(hit->HitFXData);
        add(hit->Flying());
      }
    add(rules.FXEvents);
  }
  if (unit->xml) add(unit->xml->PersistentVFX);
  // Loads one effect after another. Empty and repeated paths return at once from CacheAndPoolVFX,
  // so the list needs no filtering.
  for (const std::string& path : paths) co_await CacheAndPoolVFX(path, count);
}

}  // namespace corvane
