/*
 * Registers the fusion screens and the skill dialog under the string keys that open them, and adds
 * examples that fill two of them from the local player's first hero.
 */
#include "account/ClientAccountData.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/fusion/CurrencyFusionScreenController.h"
#include "features/fusion/FusionScreenController.h"
#include "features/fusion/SkillUpDialogController.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterFusion() {
  using engine::Templates;
  Templates::Register<FusionScreenController>("Fusion");
  Templates::Register<SkillUpDialogController>("SkillUpDialog");
  Templates::Register<CurrencyFusionScreenController>("CurrencyFusion");
  Templates::Register<CurrencyFusionScreenController2>("CurrencyFusion2");

  Examples::Add([](FusionScreenController& screen) { screen.SetFusionTarget(LocalPlayer().getAllHeroes().front()); });
  Examples::Add([](SkillUpDialogController& dialog) {
    const Ability& ability = *LocalPlayer().getAllHeroes().front()->Abilities.front();
    const auto& upgrades = ability.rules().Upgrades;
    // The upgrade list may be null or empty, and the description then stays empty.
    const std::string gain = upgrades && !upgrades->empty() ? upgrades->front()->getName() : std::string();
    const SkillUpDialogController::UpgradeInfo learnt{ability.rules().Icon, ability.name(), gain, 3, true};
    // The same entry is queued twice, so that the example also has a next upgrade to step to.
    dialog.init({learnt, learnt});
  });
}

}  // namespace corvane
