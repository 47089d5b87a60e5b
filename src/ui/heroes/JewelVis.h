#pragma once

#include "ui/heroes/ItemVis.h"

namespace corvane {

class CompareArrow;
class Jewel;
enum class QxEquipment_JewelType : std::uint8_t;

/// A jewel, or the socket that waits for one.
class JewelVis : public ItemVis {
 public:
  void Bind(engine::Binding& bind) override;

  /// Null shows an empty socket of that type, marked when the player has a jewel for it. Gives back what the jewel's
  /// ability is defined by, if it has one.
  virtual std::shared_ptr<const AbilityXML> setJewel(std::shared_ptr<Jewel> jewel, QxEquipment_JewelType jewelType);
  const std::shared_ptr<Jewel>& GetJewel() const { return jewel_; }

 private:
  std::shared_ptr<const AbilityXML> ShowJewel();
  void ShowSocket(QxEquipment_JewelType jewelType);

  engine::Ref<engine::Image> jewelImage_;
  engine::Ref<engine::Image> badgeImage_;
  std::shared_ptr<Jewel> jewel_;
};

/// The same beside an arrow that tells whether it would be better.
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
