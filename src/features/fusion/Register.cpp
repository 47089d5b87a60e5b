#include "account/ClientAccountData.h"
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
    const SkillUpDialogController::UpgradeInfo learnt{"ability_knight_fire_1", "Lantern Blow", "+10% damage", 3, true};
    dialog.init({learnt, learnt});
  });
}

}  // namespace corvane
