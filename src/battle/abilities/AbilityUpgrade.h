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

/// One upgrade step of an ability. Derived classes define how a rule changes. The upgrade applies to rules with one of
/// its tags, or to all if it has none.
struct AbilityUpgrade : Rule {
  std::string tags;
  std::string description;       ///< text key; most kinds have a default
  std::string dynamicAttribute;  ///< the number shown in the ability's description at this level
  void Describe(Fields& f) override;

  /// Replaces the affected rules by changed copies. `owner` is for error reports.
  void apply(PreparedAbility& ability, const std::string& owner) const;
  /// Returns a localised text.
  std::string getName() const;

 protected:
  struct Caption {
    std::string_view key;
    FormatArgument number;
  };
  virtual Caption caption() const = 0;

  /// Rules it affects besides the ability's own four lists of effects.
  virtual bool reachesPassives() const { return false; }    ///< effects of passives
  virtual bool reachesTransmuted() const { return false; }  ///< results of transmutations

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

/// Copies each rule and passes the copy to `change`.
template <class Base, class Change>
void ChangeEach(std::vector<std::shared_ptr<const Base>>& rules, const Kinds<Base>& kinds, Change&& change) {
  for (auto& rule : rules) {
    const auto copy = std::static_pointer_cast<Base>(kinds.Of(*rule, false).copy(*rule));
    change(*copy);
    rule = copy;
  }
}

}  // namespace corvane
