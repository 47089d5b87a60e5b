// Everything that battles show and play must exist, and animations must fire the events that the rules wait for.
#include "assets/SpriteAtlas.h"
#include "battle/abilities/AbilityBaseDamager.h"
#include "battle/abilities/AbilityXML.h"
#include "battle/effects/EffectVisuals.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/CharacterXML.h"
#include "content/GameContent.h"
#include "engine/space/Puppet.h"
#include "foundation/Json.h"
#include "foundation/TextTools.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

AssetData Find(std::string_view bundle, std::string_view asset) { return GameContent::Catalogue().Read(bundle, asset); }

/// "vfx\vfx_shared\hitflash_01" means the asset hitflash_01 of the bundle vfx_shared.
void ExpectEffect(const std::string& path, const std::string& who) {
  const auto parts = Split(path, '\\');
  ASSERT_GE(parts.size(), 3u) << who << ": " << path;
  EXPECT_TRUE(Find(parts[1], parts.back())) << who << ": there is no effect " << path;
}

void ExpectAll(const Rules<FXBaseDataBlock>& blocks, const std::string& who) {
  for (const auto& block : blocks) {
    const auto* sound = dynamic_cast<const SFXDataBlock*>(block.get());
    EXPECT_TRUE(!sound || Find("sfx", sound->name)) << who << ": there is no sound of that name";
    if (const auto* effect = dynamic_cast<const VFXDataBlock*>(block.get())) ExpectEffect(effect->name, who);
  }
}

const SpriteAtlas& Sheet(const std::string& bundle) {
  static std::map<std::string, std::unique_ptr<SpriteAtlas>> sheets;
  auto& sheet = sheets[bundle];
  const std::string name = bundle.substr(sizeof "atlas-" - 1);
  if (!sheet) sheet = std::make_unique<SpriteAtlas>(name, Find(bundle, name));
  return *sheet;
}

struct Figure {
  std::shared_ptr<const engine::PuppetRig> rig;
  std::shared_ptr<const engine::PuppetClips> clips;
};

Figure FigureOf(const std::string& key) {
  const std::string bundle = key.substr(0, key.find('_'));
  EXPECT_TRUE(Find(bundle, key)) << "there is no figure for " << key;
  Figure figure;
  figure.rig = engine::PuppetRig::Parse(key, Find(bundle, "rig_" + key).Text());
  const auto name = Split(figure.rig->clips, '/');
  figure.clips = engine::PuppetClips::Parse(figure.rig->clips, Find(name[0], name[1]).Text());
  return figure;
}

/// Expects the animation to fire the event at least that many times.
void ExpectEvents(const Figure& figure, const std::string& clip, std::string_view event, int times,
                  const std::string& who) {
  const auto found = figure.clips->clips.find(clip);
  ASSERT_NE(found, figure.clips->clips.end()) << who << ": its figure has no animation " << clip;
  const auto count = std::ranges::count(found->second.events, event, &std::pair<float, std::string>::second);
  EXPECT_GE(count, times) << who << " waits for \"" << event << "\" in " << clip;
}

void ExpectLooks(const AbilityXML& ability, const Figure& figure, const std::string& owner) {
  if (ability.PassiveEffects || ability.ExternalEffects) return;
  const std::string who = owner + " " + ability.Name;
  ExpectAll(ability.FXEvents, who);
  for (const auto& block : ability.FXEvents) ExpectEvents(figure, ability.Anim, block->eventName, 1, who);
  ExpectEvents(figure, ability.Anim, "animComplete", 1, who);
  if (!ability.SecondaryEffects.empty()) ExpectEvents(figure, ability.Anim, ability.SecondaryEffectEvent, 1, who);
  if (!ability.PreDamagerEffects.empty()) ExpectEvents(figure, ability.Anim, ability.PredamagerEffectEvent, 1, who);
  if (!ability.ActionCamSequence.empty()) ExpectEvents(figure, ability.Anim, "cameraFlip", 1, who);
  if (ability.Approach)
    for (const char* event : {"approachBegin", "approachComplete", "resetToRoot"})
      ExpectEvents(figure, ability.Anim, event, 1, who);
  if (!ability.ExtraHitsAnim.empty()) {
    ExpectEvents(figure, ability.Anim, "attackLoop", 1, who);
    for (const char* event : {"hit", "launch", "attackLoop", "animComplete"})
      ExpectEvents(figure, ability.ExtraHitsAnim, event, 1, who);
  }
  for (const auto& damager : ability.BaseDamager)
    for (const auto& hit : damager->hitFX) {
      ExpectAll(hit->LaunchVFXData, who);
      ExpectAll(hit->HitFXData, who);
      for (const auto& block : hit->Flying()) ExpectAll({block}, who);
      // Projectiles report their arrival themselves.
      ExpectEvents(figure, ability.Anim, hit->launchEventName.empty() ? hit->hitEventName : hit->launchEventName,
                   damager->hits, who);
    }
}

TEST(LooksTest, EveryHeroHasAFigureThatMovesAsItsAbilitiesExpect) {
  for (const auto& [key, hero] : GameContent::Data().heroData) {
    const bool fights = hero.heroType != HeroType::material;
    for (const std::string& form : {hero.bundle, fights ? hero.bundleAscended : hero.bundle}) {
      const Figure figure = FigureOf(form);
      for (const auto& part : figure.rig->parts) {
        const auto sprite = Split(part.sprite.Name(), '/');
        EXPECT_TRUE(Sheet(std::string(sprite[0])).GetSprite(sprite[1]))
            << form << " has no picture of its " << part.name;
      }
      for (const char* movement : {"idle", "run", "recoil", "stunned", "celebrate", "fidget"})
        if (fights) ExpectEvents(figure, movement, "", 0, form);
      EXPECT_TRUE(figure.rig->locators.contains("locator_hit")) << form;
    }
    if (!fights) continue;
    const Figure figure = FigureOf(hero.bundle);
    const auto model = FromJson<CharacterXML>(Find("gamedata_json", "json_" + key).Text(), key);
    for (const AbilityXML& ability : model.Abilities) ExpectLooks(ability, figure, key);
  }
}

TEST(LooksTest, AbilitiesOfBossesFitAnyFigure) {
  const BundlePtr definitions = GameContent::Open("gamedata_xmldata");
  for (const char* key : {"crab_fire", "gloam_dark", "knight_fire"}) {
    const Figure figure = FigureOf(key);
    for (const std::string& name : definitions->Names())
      if (name.starts_with("boss_"))
        ExpectLooks(FromXml<AbilityXML>(definitions->Read(name).Text(), name), figure, key + (" " + name));
  }
}

TEST(LooksTest, SharedEffectsExist) {
  for (int i = 1; i <= static_cast<int>(EffectVisual::VertLines); ++i)
    ExpectEffect(VisualOf(static_cast<EffectVisual>(i)).name, "Effect " + std::to_string(i));
  for (const char* name : {"hitflash_01", "projectile01"}) EXPECT_TRUE(Find("vfx_shared", name)) << name;
}

TEST(LooksTest, EveryStageHasAnArena) {
  const BundlePtr definitions = GameContent::Open("gamedata_xmldata");
  const auto expect = [](const std::string& arena, const std::string& who) {
    EXPECT_TRUE(Find(arena, arena)) << who << ": there is no arena '" << arena << "'";
  };
  for (const std::string& name : definitions->Names()) {
    const std::string text(definitions->Read(name).Text());
    if (text.starts_with("<mission"))
      for (const StageXML& stage : FromXml<MissionXML>(text, name).Stages) expect(stage.Arena, name);
  }
  expect(GameContent::Data().gameDefs.Get<std::string>("defaultStageName"), "game_defs");
}

}  // namespace
}  // namespace corvane
