#include "battleview/steps/VFXPool.h"

#include <deque>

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

using TemplatePtr = std::shared_ptr<const engine::Template>;

struct VFXPool::Entry {
  TemplatePtr look;  // null while it is loaded
  std::deque<engine::Ref<engine::SceneObject>> ready;
};

VFXPool::VFXPool(engine::SceneObject& space)
    : space_(&space), entries_(std::make_shared<std::unordered_map<std::string, Entry>>()) {}

VFXPool::~VFXPool() {
  for (const auto& [path, entry] : *entries_)
    for (const auto& copy : entry.ready)
      if (copy) copy->Destroy();
}

engine::SceneObject& VFXPool::Copy(const Entry& entry) { return engine::Templates::Build(*entry.look, space_.Get()); }

engine::SceneObject* VFXPool::getVFXInstance(const std::string& path) {
  if (path.empty() || !space_) return nullptr;
  auto found = entries_->find(path);
  if (found == entries_->end()) {
    if (path.find("_celebrate") == path.npos && !BattleHost::Current().IsLowQualityDevice())
      Logger::Warning("VFX not precached", Logger::LocalAndRemote, {{"vfxpath", path}});
    engine::Run(CacheAndPoolVFX(path, 1));
    found = entries_->find(path);
    if (found == entries_->end()) {
      Logger::Error("Failed to cacheAndPoolVFX", Logger::LocalAndRemote, {{"path", path}});
      return nullptr;
    }
  }
  Entry& entry = found->second;
  while (!entry.ready.empty()) {
    const engine::Ref<engine::SceneObject> copy = entry.ready.front();
    entry.ready.pop_front();
    if (!copy) continue;
    copy->SetActive(true);
    return copy.Get();
  }
  if (!entry.look) return &engine::SceneObject::Create("VfxLoading", space_.Get());
  engine::SceneObject& copy = Copy(entry);
  copy.SetActive(true);
  return &copy;
}

engine::Routine VFXPool::CacheAndPoolVFX(std::string path, int count) {
  const auto entries = entries_;  // the battle may be over when the effect arrives
  const engine::Ref<engine::SceneObject> space = space_;
  if (path.empty() || entries->contains(path)) co_return;
  const std::vector<std::string_view> parts = Split(path, '\\');
  if (parts.size() < 2) {
    Logger::Warning("Unable to resolve asset bundle and asset name from vfx path: ", Logger::LocalAndRemote,
                    {{"vfxPath", path}});
    co_return;
  }
  const std::string bundle(parts[1]), asset(parts.back());
  (*entries)[path];
  const auto loaded = co_await Assets::Load<TemplatePtr>(bundle, asset).Arrived();
  if (!loaded) {
    Logger::Warning("Failed to load vfx from asset bundle", Logger::LocalOnly,
                    {{"assetName", asset}, {"assetBundle", bundle}});
    entries->erase(path);
    co_return;
  }
  Entry& entry = (*entries)[path];
  entry.look = loaded.asset;
  for (int i = 0; i < count && space; ++i)
    entry.ready.emplace_back(&engine::Templates::Build(*entry.look, space.Get()));
}

engine::Routine VFXPool::precacheVFXForCharacter(std::shared_ptr<BattleEntity> unit, int count) {
  std::vector<std::string> paths;
  const auto add = [&paths](const auto& blocks) {
    for (const auto& block : blocks)
      if (const auto* visual = dynamic_cast<const VFXDataBlock*>(block.get()))
        if (!dynamic_cast<const MaterialVFXDataBlock*>(visual) && !dynamic_cast<const ShakeVFXDataBlock*>(visual))
          paths.push_back(visual->name);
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
  for (const std::string& path : paths) co_await CacheAndPoolVFX(path, count);
}

}  // namespace corvane
