#include <gtest/gtest.h>

#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityPassiveEffect.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/effects/EffectKind.h"
#include "battle/flow/ContentBattle.h"
#include "battle/units/CharacterXML.h"
#include "foundation/LocalizationService.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/ItemLevels.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

/// A battle with a burning hero, a wounded and shielded ally, and a fallen one.
class AbilitiesTest : public testing::Test {
 protected:
  AbilitiesTest()
      : battle(1, {"knight_fire 5 30 false", "stoker_fire 5 30 false", "reedbow_nature 5 30 false"},
               "mission_story_1_1"),
        mission(*battle.instance) {
    mission.beginMission();
    const auto& team = mission.playerTeam->getAllEntities();
    user = team.at(0).get();
    Put(EffectType::DamageOverTime, *user);
    BattleEntity& wounded = *team.at(1);
    wounded.SetCurrentHP(1);
    wounded.AIName = "servant";
    Put(EffectType::Shield, wounded);
    team.at(2)->SetCurrentHP(0);
    team.at(2)->Dead = true;
  }

  void Put(EffectType type, BattleEntity& on) {
    on.addEffect(mission, nullptr,
                 CombatEffect::factory(mission, nullptr, on, {.type = type, .duration = 9, .data1 = 9}), Show::Silent(),
                 nullptr);
  }

  /// Visits the abilities of heroes and enemies, and those with a definition of their own.
  template <class Look>
  static void ForEachAbility(Look&& look) {
    const BundlePtr heroes = GameContent::Open("gamedata_json");
    for (const std::string& name : heroes->Names()) {
      std::size_t number = 0;
      for (const AbilityXML& rules : FromJson<CharacterXML>(heroes->Read(name).Text(), name).Abilities) {
        SCOPED_TRACE(name + ", ability " + std::to_string(++number));
        look(std::make_shared<const AbilityXML>(rules));
      }
    }
    const BundlePtr others = GameContent::Open("gamedata_xmldata");
    for (const std::string& name : others->Names()) {
      const AssetData text = others->Read(name);
      if (!text.Text().starts_with("<ability>")) continue;
      SCOPED_TRACE(name);
      look(std::make_shared<const AbilityXML>(FromXml<AbilityXML>(text.Text(), name)));
    }
  }

  ContentBattle battle;
  MissionInstance& mission;
  BattleEntity* user;
};

TEST_F(AbilitiesTest, AnActiveAbilityFindsItsTargets) {
  ForEachAbility([this](const std::shared_ptr<const AbilityXML>& xml) {
    Ability ability(xml, *user, 0, 0);
    if (ability.passive) return;
    std::vector<BattleEntity*> targets = mission.allCharacters;
    ability.filterTargets(targets, mission, false);
    EXPECT_FALSE(targets.empty());
    EXPECT_TRUE(targets != std::vector{user} || ability.rules().AimsAt(Targetting::Self)) << "it reaches only its user";
    for (const BattleEntity* target : targets)
      EXPECT_TRUE(target->teamType != user->teamType || !ability.canHitEnemies()) << "it can strike its own side";
  });
}

/// The rules without numbers that have no effect: chances above 100%, values that come from the table of effects, and
/// durations of instant effects.
std::string WhatCounts(const PreparedAbility& ability) {
  AbilityXML rules = ability;
  rules.Upgrades.reset();
  rules.TargettingRestrictions.reset();
  const auto strip = [](Rules<AbilitySecondaryEffect>& effects) {
    ChangeEach(effects, secondaryEffectKinds, [](AbilitySecondaryEffect& effect) {
      if (!effect.useAim || !effect.useAimBlock()) effect.proc = std::min(effect.proc, 1.0f);
      const EffectKind* const kind = EffectKind::Of(effect.requestedType());
      if (kind && kind->its.percent) effect.data1 = 0;
      if (kind && kind->its.duration == instant) effect.duration = 0;
    });
  };
  for (auto* effects : {&rules.PreDamagerEffects, &rules.PreHitEffects, &rules.HitEffects, &rules.SecondaryEffects})
    strip(*effects);
  if (rules.PassiveEffects)
    ChangeEach(*rules.PassiveEffects, passiveEffectKinds, [&](AbilityPassiveEffect& passive) {
      passive.duration = 0;
      if (auto* effects = passive.effectList()) strip(*effects);
    });
  return ToXml(rules) + std::to_string(ability.initialCooldown);
}

TEST_F(AbilitiesTest, EachSkillLevelChangesSomethingAndHasAName) {
  std::set<std::string, std::less<>> texts;
  for (SqliteStatement ids = GameContent::Database().Prepare("SELECT id FROM localization_default"); ids.Next();)
    texts.emplace(ids.Text(0));
  Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([&texts](std::string_view key) {
    return std::string(texts.contains(key) ? key : "");
  });
  ForEachAbility([this](const std::shared_ptr<const AbilityXML>& xml) {
    const auto levels = xml->Upgrades ? static_cast<std::int32_t>(xml->Upgrades->size()) : 0;
    std::string before = WhatCounts(Ability(xml, *user, 0, 0).rules());
    for (std::int32_t level = 1; level <= levels; ++level) {
      const Ability ability(xml, *user, level, 0);
      std::string now = WhatCounts(ability.rules());
      EXPECT_FALSE(now == before) << "level " << level << " changes nothing";
      EXPECT_FALSE((*xml->Upgrades)[static_cast<std::size_t>(level) - 1]->getName().empty()) << "level " << level;
      before = std::move(now);
    }
    EXPECT_NE(Ability(xml, *user, levels, 0).cooldown(), 1) << "an ability without cooldown would replace all others";
  });
  Services::Delete<LocalizationService>();
}

TEST_F(AbilitiesTest, CrownsAndStonesImproveTheirAbilityAtEveryLevel) {
  const GameData& data = GameContent::Data();
  ForEachAbility([&data](const std::shared_ptr<const AbilityXML>& xml) {
    const bool isCrown = xml->Name.starts_with("ability_crown_");
    if (!isCrown && !xml->Name.starts_with("ability_stone_")) return;
    const std::int32_t highest = isCrown ? getMaxLevelForEquipmentOfStars(6, QxEquipment_SlotType::crown, data)
                                         : getMaxLevelForJewelOfStars(6, QxEquipment_JewelType::Ability, data);
    EXPECT_EQ(std::ssize(*xml->Upgrades), highest - 1);
  });
}

/// Returns the percentages in a text as fractions.
std::vector<float> PercentagesIn(std::string_view text) {
  std::vector<float> found;
  for (std::size_t end = 0; (end = text.find('%', end)) != text.npos; ++end) {
    const std::size_t begin = text.find_last_not_of("0123456789", end - 1) + 1;
    found.push_back(ParseFloat(text.substr(begin, end - begin)).value() / 100);
  }
  return found;
}

TEST_F(AbilitiesTest, TextsOfCrownsStonesAndArtifactsNameTheirRealNumbers) {
  std::map<std::string, std::string, std::less<>> texts;
  for (SqliteStatement all = GameContent::Database().Prepare("SELECT id, text FROM localization_default"); all.Next();)
    texts.emplace(all.Text(0), all.Text(1));
  constexpr float artifactBonus = 0.2f;
  for (const auto& [key, hero] : GameContent::Data().heroData)
    for (const StatType stat : {StatType::HP, StatType::Power, StatType::Armor})
      EXPECT_TRUE(!hero.isCollectible || hero.artifactStatBonuses[stat] == artifactBonus) << key;

  std::size_t checked = 0;
  ForEachAbility([&](const std::shared_ptr<const AbilityXML>& xml) {
    const bool isArtifact = xml->Name.starts_with("ability_artifact_");
    if (!isArtifact && !xml->Name.starts_with("ability_crown_") && !xml->Name.starts_with("ability_stone_")) return;
    const auto expectTrue = [&](std::int32_t level, const std::string& text) {
      const auto numbers = PercentagesIn(text);
      EXPECT_FALSE(numbers.empty()) << text;
      std::vector<float> values = {isArtifact ? artifactBonus : 0};
      const std::string rules = WhatCounts(Ability(xml, *user, level, 0).rules());
      for (const std::string_view part : Split(rules, '"'))
        if (const auto value = ParseFloat(part)) values.push_back(*value);
      for (const float number : numbers)
        EXPECT_TRUE(std::ranges::any_of(values, [&](float value) { return std::abs(value - number) < 0.0001f; }))
            << text << ": " << number;
      checked += numbers.size();
    };
    expectTrue(0, texts.at(xml->Description));
    if (xml->DynamicDescription.empty()) return;
    for (std::int32_t level = 1; level <= std::ssize(*xml->Upgrades); ++level)
      expectTrue(level, (*xml->Upgrades)[static_cast<std::size_t>(level) - 1]->dynamicAttribute + '%');
  });
  EXPECT_GT(checked, 60u);
}

}  // namespace
}  // namespace corvane
