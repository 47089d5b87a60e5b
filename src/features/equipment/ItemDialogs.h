#pragma once

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Equipment;
class EquipmentVis;
class Jewel;
class JewelVis;

/// "UnequipConfirm": confirms the price in gold for removing items.
class UnequipConfirmDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void setCost(std::int64_t cost, bool isMultipleItems = false);

 private:
  void ShowWhetherAffordable();

  engine::Ref<engine::Text> costText_, unequipMessage_;
  engine::Ref<engine::Button> confirmButton_;
  std::int64_t cost_ = 0;
};

/// Asks what to do with an item that is replaced. Destroying it is free, keeping it costs gold.
class ReplaceConfirmDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Called after the dialog has closed, if the player pays to keep the old item.
  std::function<void()> onDialogConfirmedReplace;

 protected:
  void SetChoice(std::int64_t cost, bool showDestroy);

 private:
  void DialogDidConfirmReplace();
  void ShowWhetherAffordable();

  engine::Ref<engine::Button> replacementButton_, undeadReplacementButton_, destroyButton_;
  engine::Ref<engine::Text> replacementCostText_, undeadReplacementCostText_;
  std::int64_t cost_ = 0;
};

/// "EquipmentDestroyConfirm": replaces a piece of equipment.
class EquipmentDestroyConfirmDialog final : public ReplaceConfirmDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void setEquipment(const std::shared_ptr<Equipment>& existing, const std::shared_ptr<Equipment>& replacement,
                    bool showDestroy);

 private:
  engine::Ref<engine::Text> hint_;
  engine::Ref<EquipmentVis> existingVis_, replacementVis_;
};

/// "JewelDestroyConfirm": replaces a jewel.
class JewelDestroyConfirmDialog final : public ReplaceConfirmDialog {
 public:
  void Bind(engine::Binding& bind) override;
  void setJewel(const std::shared_ptr<Jewel>& existing, const std::shared_ptr<Jewel>& replacement, bool showDestroy);

 private:
  engine::Ref<JewelVis> existingVis_, replacementVis_;
};

}  // namespace corvane
