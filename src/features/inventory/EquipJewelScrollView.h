#pragma once

#include "protocol/equipment.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class Equipment;
class Jewel;
class JewelVis;

/// A jewel that fits into the socket.
class JewelScrollViewCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetJewel(const std::shared_ptr<Jewel>& jewel, const std::shared_ptr<Equipment>& item, std::int32_t slotNum);

 private:
  engine::Ref<JewelVis> jewelVis_;
  engine::Ref<engine::Button> equipButton_;
  engine::Ref<engine::Text> warningText_;
  std::shared_ptr<Equipment> item_;
  std::int32_t slotNum_ = 0;
};

/// All jewels that fit into a socket, best first. The player chooses one to insert.
class EquipJewelScrollView : public engine::Component, public ItemsOf<JewelScrollViewCell, std::shared_ptr<Jewel>> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void InitializeForSlot(std::int32_t slotNum, QxEquipment_JewelType type, std::shared_ptr<Equipment> forItem);
  void Refresh();

 private:
  void Show(JewelScrollViewCell& cell, const std::shared_ptr<Jewel>& jewel) override;

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> closeButton_;
  engine::Ref<engine::Text> itemNameText_;
  std::int32_t forSlotNum_ = 0;
  QxEquipment_JewelType forJewelType_{};
  std::shared_ptr<Equipment> forItem_;
};

}  // namespace corvane
