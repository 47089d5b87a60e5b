#include <gtest/gtest.h>

#include <set>

#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/CharacterXML.h"
#include "content/GameContent.h"
#include "foundation/TypeName.h"
#include "gamedata/StoredForms.h"

namespace corvane {
namespace {

/// Types of effect that no definition has to use.
constexpr EffectType needNoDefinition[] = {
    // caused by other effects
    EffectType::AuraDamageReductionTarget, EffectType::AuraDamageTarget, EffectType::AuraHealingTarget,
    EffectType::CounterAttacking, EffectType::DeathMark, EffectType::FreeAttacking, EffectType::Guarding,
    EffectType::PurgedBuff, EffectType::PurgedDebuff, EffectType::RevengeAttacking, EffectType::StatStealBuff,
    EffectType::StunBomb,
    // applied by their own rules
    EffectType::AttackMode, EffectType::Bomb, EffectType::CounterDisplay, EffectType::DefenseMode,
    EffectType::InstantHeal, EffectType::LeaderStatEffect, EffectType::Shield, EffectType::StatDamageAbsolute,
    // from guild perks, and in battles that last too long
    EffectType::AllDamageBuff, EffectType::PassiveAllDamageBuff, EffectType::PassiveAllDamageReduction,
    EffectType::PassiveCritBuff, EffectType::PassiveSpeedBuff,
    // useless: nobody has Aim or a damage reduction to multiply, and only the plain taunt draws attacks
    EffectType::AimBuffMult, EffectType::AimDebuffMult, EffectType::AuraDamageReduction, EffectType::TauntEmpowered,
    // no hero could defend against them
    EffectType::DeathSentenceEmpowered, EffectType::DeathSentenceSoulCutEmpowered,
    // for testers
    EffectType::DEBUG_EndBattle, EffectType::DEBUG_InstantKill, EffectType::None};

/// Records which kinds of rules and effects the definitions use, and which kinds there are.
class RuleNotes final : public Fields {
 public:
  std::set<std::string> Unused() const {
    std::set<std::string> unused;
    for (const RuleKinds* family : families_)
      for (const RuleKinds::Row& kind : family->Rows())
        if (!kind.element.empty() && !used_.contains(kind.type) && !IsOnlySeen(kind))
          unused.insert(ClassName(*kind.type));
    return unused;
  }
  std::set<std::string_view> UnusedEffects() const {
    std::set<std::string_view> unused;
    for (const auto& [type, name] : effectTypeNames)
      if (effects_.contains(type) == (std::ranges::count(needNoDefinition, type) > 0)) unused.insert(name);
    return unused;
  }

 private:
  void Value(const FieldName&, bool&) override {}
  void Value(const FieldName&, std::int32_t&) override {}
  void Value(const FieldName&, float&) override {}
  void Value(const FieldName&, std::string&) override {}
  void Value(const FieldName&, std::int32_t&, Members) override {}
  bool Open(const FieldName&, Shape, bool present) override { return present; }
  bool OpenItem(const char*, bool more) override { return more; }
  bool OpenItem(const RuleKinds& family, std::shared_ptr<Rule>& rule) override {
    families_.insert(&family);
    if (rule) used_.insert(&typeid(*rule));
    if (const auto effect = std::dynamic_pointer_cast<AbilitySecondaryEffect>(rule)) {
      const EffectType type = effect->requestedType();
      if (type != EffectType::None) effects_.insert(type);
      if (type == EffectType::RandomBuff || type == EffectType::RandomDebuff)
        effects_.insert(effect->str1.Types().begin(), effect->str1.Types().end());
    }
    return rule != nullptr;
  }
  void Close() override {}

  static bool IsOnlySeen(const RuleKinds::Row& kind) {
    return std::dynamic_pointer_cast<FXBaseDataBlock>(kind.make()) != nullptr;
  }

  std::set<const RuleKinds*> families_;
  std::set<const std::type_info*> used_;
  std::set<EffectType> effects_;
};

TEST(RulesTest, TheContentUsesEveryKindOfRuleAndEffect) {
  RuleNotes notes;
  const auto read = [&]<class Record>(Record record) { record.Describe(notes); };
  const BundlePtr heroes = GameContent::Open("gamedata_json");
  for (const std::string& name : heroes->Names()) read(FromJson<CharacterXML>(heroes->Read(name).Text(), name));
  const BundlePtr others = GameContent::Open("gamedata_xmldata");
  for (const std::string& name : others->Names()) {
    const AssetData text = others->Read(name);
    if (text.Text().starts_with("<mission>")) read(FromXml<MissionXML>(text.Text(), name));
    if (text.Text().starts_with("<ability>")) read(FromXml<AbilityXML>(text.Text(), name));
  }
  EXPECT_EQ(notes.Unused(), std::set<std::string>());
  EXPECT_EQ(notes.UnusedEffects(), std::set<std::string_view>())
      << "unused effects, and used ones in the list of exceptions";
}

}  // namespace
}  // namespace corvane
