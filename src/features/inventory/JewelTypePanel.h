#pragma once

#include <vector>

#include "ui/controls/FilterButton.h"

namespace engine {
class Text;
}

namespace corvane {

class JewelTypePanel;
enum class QxEquipment_JewelShape : std::uint8_t;

/// A list that can be filtered by the shape of jewels.
class IFilterableJewelCollection {
 public:
  virtual ~IFilterableJewelCollection() = default;
  virtual void EnableJewelShape(QxEquipment_JewelShape shape) = 0;
  virtual void SetEnabledJewelShape(QxEquipment_JewelShape shape) = 0;  ///< only that one
  virtual void DisableJewelShape(QxEquipment_JewelShape shape) = 0;
};

/// Shows only the jewels of one shape. One button of a panel is always active.
class JewelTypeButton : public AbstractFilterButton {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void SetOwner(JewelTypePanel& owner);
  QxEquipment_JewelShape jewelType{};

 protected:
  void OnClicked() override;
  void OnActivated() override;
  void OnDeactivated() override {}

 private:
  engine::Ref<engine::SceneObject> targetJewelScrollView_;
  engine::Ref<JewelTypePanel> owner_;
};

/// Buttons for all shapes of jewels, and the name of the selected one.
class JewelTypePanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void SetActiveType(QxEquipment_JewelShape shapeType, bool active);

 private:
  engine::Ref<engine::Text> panelText_;
  std::vector<engine::Ref<JewelTypeButton>> jewelTypeButtons_;
};

}  // namespace corvane
