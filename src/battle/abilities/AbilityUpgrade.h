#pragma once

#include "foundation/Culture.h"
#include "gamedata/Fields.h"

namespace corvane {

struct AbilityBaseDamagerMod;
struct AbilityPassiveEffect;
struct AbilitySecondaryEffect;
struct EffectApplyMod;
struct EffectProcMod;
struct PreparedAbility;

/// What a step of improvement changes in the rules of an ability. A kind only says what it does to a rule; which ones
/// it meets is the same for all: those with one of its tags, or all when it has none.
struct AbilityUpgrade : Rule {
  std::string tags;
  std::string description;       ///< key of its text; most kinds have one of their own
  std::string dynamicAttribute;  ///< the number in the ability's description at this level
  void Describe(Fields& f) override;

  /// Puts changed copies in the place of the rules. `owner` is for reports.
  void apply(PreparedAbility& ability, const std::string& owner) const;
  /// For the player.
  std::string getName() const;

 protected:
  struct Caption {
    std::string_view key;
    FormatArgument number;
  };
  virtual Caption caption() const = 0;

  /// What it meets beside the four lists of effects of the ability itself.
  virtual bool reachesPassives() const { return false; }    ///< the effects in them
  virtual bool reachesTransmuted() const { return false; }  ///< the results of transmutations

  virtual void ChangeAbility(PreparedAbility&, const std::string& /*owner*/) const {}
  virtual void ChangeDamagerMod(AbilityBaseDamagerMod&) const {}
  virtual void ChangeEffect(AbilitySecondaryEffect&) const {}
  virtual void ChangePassive(AbilityPassiveEffect&) const {}
  virtual void ChangeApplyMod(EffectApplyMod&) const {}
  virtual void ChangeProcMod(EffectProcMod&) const {}

 private:
  bool IsAbout(const std::string& tag) const {
    return tags.empty() || (!tag.empty() && tags.find(tag) != std::string::npos);
  }
  void ChangeEffects(std::vector<std::shared_ptr<const AbilitySecondaryEffect>>& effects) const;
  void ChangeProcMods(std::vector<std::shared_ptr<const EffectProcMod>>& mods) const;
};
extern const Kinds<AbilityUpgrade> upgradeKinds;

/// Puts a copy in the place of each rule and lets it be changed.
template <class Base, class Change>
void ChangeEach(std::vector<std::shared_ptr<const Base>>& rules, const Kinds<Base>& kinds, Change&& change) {
  for (auto& rule : rules) {
    const auto copy = std::static_pointer_cast<Base>(kinds.Of(*rule, false).copy(*rule));
    change(*copy);
    rule = copy;
  }
}

}  // namespace corvane
