#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/ascension/AscensionCompleteController.h"
#include "features/ascension/StatAscensionPanel.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterAscension() {
  engine::Templates::Components<AscendPrefabPanelBase, AscensionBasePanel>();
  engine::Templates::Register<AscensionCompleteController>("HeroAscend");
  Examples::Add([](AscensionCompleteController& screen) {
    const auto& heroes = LocalPlayer().getAllHeroes();
    const auto ascended = std::ranges::find_if(heroes, [](const auto& hero) { return hero->IsAscended; });
    screen.SetHero(ascended == heroes.end() ? heroes.front() : *ascended);
  });
}

}  // namespace corvane
