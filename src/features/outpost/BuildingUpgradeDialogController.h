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

/// "UpgradeBuilding": the benefits and the price of a building's next level.
class BuildingUpgradeDialogController : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(const std::string& buildingKey);

 private:
  std::shared_ptr<Building> FindBuilding() const;  ///< logs an error if there is none
  /// Returns the store's offer for the next level, or null.
  static const QxStore_OfferItem* OfferFor(const Building& building);
  void ShowButtons();
  void OnConfirmButtonClicked();
  void OnUndeadConfirmButtonClicked();

  engine::Ref<engine::Text> DialogTitleText, DialogSubTitleText, DialogMessage;
  engine::Ref<engine::Text> ConfirmButtonText, UndeadConfirmButtonText;
  engine::Ref<engine::Image> DialogImage;
  engine::Ref<engine::Button> CancelButton, ConfirmButton;
  engine::Ref<engine::Button> UndeadConfirmButton;  // replaces `ConfirmButton` if the player cannot pay
  std::string buildingKey_;
  bool isAsking_ = false;
};

}  // namespace corvane
