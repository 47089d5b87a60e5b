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

/// What the views of equipment and of jewels have in common: stars, level and texts, of which each look has those that
/// it has room for. Without a text of its own, the amount of a stat stands behind the stat's name.
class ItemVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

 protected:
  /// No stars, no words.
  void ShowNothing();
  void ShowGrowth(int stars, int rank, int level);
  void ShowName(const std::string& name);
  void ShowStat(const EquipmentStat& stat);
  /// For items whose stat is what their ability does.
  void ShowStatText(const std::string& text);
  void ShowAbility(const AbilityXML* ability, const AbilityUpgrade* reached);

 private:
  engine::Ref<StarWidget> starsWidget_;
  engine::Ref<engine::Text> levelText_, nameText_, statText_, statAmountText_, abilityDescriptionText_;
  bool useAbilityShortDescription_ = false;
};

}  // namespace corvane
