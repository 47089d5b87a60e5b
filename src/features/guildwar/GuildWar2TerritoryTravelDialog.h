#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// "GuildWar2TerritoryTravel": what a player can do about a territory of the second war that lies too far away: send an
/// airship there, or look at it first.
class GuildWar2TerritoryTravelDialog final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void SetEndTerritory(const std::string& territoryID) { endTerritory_ = territoryID; }

 private:
  void OnDeployAirship();
  void OnViewTerritory();
  std::string endTerritory_;
};

}  // namespace corvane
