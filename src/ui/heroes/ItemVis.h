#pragma once

#include <memory>
#include <string>

#include "engine/Binding.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class StarWidget;
struct AbilityUpgrade;
struct AbilityXML;
struct EquipmentStat;

/// Base of the widgets for equipment and jewels, with stars, level and texts. Templates include the parts they need. If
/// there is no text for the amount of a stat, it is added to the stat's name.
class ItemVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  /// Hides stars and texts.
  void ShowNothing();
  void ShowGrowth(int stars, int rank, int level);
  void ShowName(const std::string& name);
  void ShowStat(const EquipmentStat& stat);
  /// For items with an ability instead of a stat.
  void ShowStatText(const std::string& text);
  void ShowAbility(const AbilityXML* ability, const AbilityUpgrade* reached);

 private:
  engine::Ref<StarWidget> starsWidget_;
  engine::Ref<engine::Text> levelText_, nameText_, statText_, statAmountText_, abilityDescriptionText_;
  bool useAbilityShortDescription_ = false;
};

}  // namespace corvane
