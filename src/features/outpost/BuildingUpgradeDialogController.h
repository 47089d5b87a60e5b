#pragma once

#include <memory>
#include <string>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Building;
class QxStore_OfferItem;

/// "UpgradeBuilding": what a building will be good for, and what it costs.
class BuildingUpgradeDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const std::string& buildingKey);

 private:
  std::shared_ptr<Building> FindBuilding() const;  ///< null, which is reported, when the player has none
  /// Pays for the next level; null when the store does not have it.
  static const QxStore_OfferItem* OfferFor(const Building& building);
  void ShowButtons();
  void OnConfirmButtonClicked();
  void OnUndeadConfirmButtonClicked();

  engine::Ref<engine::Text> DialogTitleText, DialogSubTitleText, DialogMessage;
  engine::Ref<engine::Text> ConfirmButtonText, UndeadConfirmButtonText;
  engine::Ref<engine::Image> DialogImage;
  engine::Ref<engine::Button> CancelButton, ConfirmButton;
  engine::Ref<engine::Button> UndeadConfirmButton;  // in the other one's place while there is too little to pay with
  std::string buildingKey_;
};

}  // namespace corvane
