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
  /// The board with the buildings. Outlives the screen.
  static KeptBoard& Kept();

  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
  /// Opens the screen of a building by the short name that links of events use, such as "summon", or "equipment" with
  /// the key of a hero.
  void NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                          std::function<void()> onDone) override;

  /// Returns null if the building does not exist or the board is not loaded.
  static BuildingController* findBuildingControllerForBuildingKey(std::string_view buildingKey);

 private:
  engine::Ref<engine::SceneObject> TorvelButton;
  engine::Ref<CurrencyHudController> currencyHudController_;
};

}  // namespace corvane
