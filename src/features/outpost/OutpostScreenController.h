#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ui/screens/PlaceScreenController.h"

namespace corvane {

class BuildingController;
class CurrencyHudController;
class KeptBoard;

/// "Outpost": the player's home, whose buildings lead to heroes, equipment and crafting.
class OutpostScreenController : public PlaceScreenController {
 public:
  /// The buildings, which outlive the screen.
  static KeptBoard& Kept();

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
  /// A building's screen by its short name, as links of events have it: "summon", "equipment" with the key of a hero.
  void NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                          std::function<void()> onDone) override;

  /// Null when there is none, also while the board is not loaded.
  static BuildingController* findBuildingControllerForBuildingKey(std::string_view buildingKey);

 private:
  engine::Ref<engine::SceneObject> TorvelButton;
  engine::Ref<CurrencyHudController> currencyHudController_;
};

}  // namespace corvane
