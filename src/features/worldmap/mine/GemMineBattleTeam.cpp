#include "features/worldmap/mine/GemMineBattleTeam.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Image.h"
#include "features/worldmap/regions/RiftNode.h"
#include "foundation/TextTools.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

void GemMineBattleTeam::Bind(engine::Binding& bind) {
  bind("gemMineDefenderHeroImages", gemMineDefenderHeroImages_, engine::Need::Required, 5);
}

void GemMineBattleTeam::UpdateTeam(const MineNode& defendedNode) {
  std::size_t shown = 0;
  for (const QxGukey& id : defendedNode.defenderIDs) {
    if (shown == gemMineDefenderHeroImages_.size()) return;
    if (!LocalPlayer().checkHeroIDExists(id)) continue;  // skips the airship
    const auto& image = gemMineDefenderHeroImages_[shown++];
    SafeSetSpriteAsync(image, "atlas-avatars", LowerCase(LocalPlayer().getHeroByID(id)->Bundle()));
    SafeSetActive(image, true);
  }
  for (; shown < gemMineDefenderHeroImages_.size(); ++shown) SafeSetActive(gemMineDefenderHeroImages_[shown], false);
}

}  // namespace corvane
