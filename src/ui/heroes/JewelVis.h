#pragma once

#include "ui/heroes/ItemVis.h"

namespace corvane {

class CompareArrow;
class Jewel;
enum class QxEquipment_JewelType : std::uint8_t;

/// A jewel or an empty socket.
class JewelVis : public ItemVis {
 public:
  void Bind(engine::Binding& bind) override;

  /// Null shows an empty socket of this type, marked if the player has a suitable jewel. Returns the definition of the
  /// jewel's ability, or null.
  virtual std::shared_ptr<const AbilityXML> setJewel(std::shared_ptr<Jewel> jewel, QxEquipment_JewelType jewelType);
  const std::shared_ptr<Jewel>& GetJewel() const { return jewel_; }

 private:
  std::shared_ptr<const AbilityXML> ShowJewel();
  void ShowSocket(QxEquipment_JewelType jewelType);

  engine::Ref<engine::Image> jewelImage_;
  engine::Ref<engine::Image> badgeImage_;
  std::shared_ptr<Jewel> jewel_;
};

/// Also has an arrow, with which the screen compares the jewel with another one.
class JewelStatVis : public JewelVis {
 public:
  void Bind(engine::Binding& bind) override;
  std::shared_ptr<const AbilityXML> setJewel(std::shared_ptr<Jewel> jewel, QxEquipment_JewelType jewelType) override;
  engine::Ref<CompareArrow> compareArrow;
};

enum class CompareArrowType : std::int32_t { Lower, NeutralSame, Higher };

class CompareArrow : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void setArrow(CompareArrowType type);

 private:
  engine::Ref<engine::Image> upArrow_, downArrow_;
};

}  // namespace corvane
