#pragma once

#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// "GuildWar2TerritoryTravel": offers to send an airship to a territory that is too far away to attack, or to view it.
/// Nothing opens it yet.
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
