#include "engine/Templates.h"
#include "features/summon/ArtifactSummonScreenController.h"
#include "features/summon/HeroShardsDialogController.h"
#include "features/summon/HeroVaultScheduleDialog.h"
#include "features/summon/PossiblitiesCarousel.h"
#include "features/summon/SummonScreenController.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

void RegisterSummon() {
  using engine::Templates;
  Templates::Components<HeroVaultScheduleCell, PossiblitiesCarousel, SummonButtonOffer, SummonCountControl,
                        SummonScreen_ItemsPanel>();
  Templates::Register<SummonScreenController>("Summon");
  Templates::Register<ArtifactSummonScreenController>("ArtifactSummon");
  Templates::Register<HeroShardsDialogController>("HeroShardsDialog");
  Templates::Register<HeroVaultScheduleDialog>("HeroReuseSchedule");
}

}  // namespace corvane
