#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Binding.h"
#include "features/heroes/RankFusionHelper.h"

namespace corvane {

class CharacterPortraitContainer_Clickable_Rankup;

/// The slots for the heroes to use up.
class MaterialSlots : public engine::Component {
 public:
  using Slot = CharacterPortraitContainer_Clickable_Rankup;
  using Hero = std::shared_ptr<Character>;

  void Bind(engine::Binding& bind) override;

  /// Shows an empty slot for each recipe cell.
  void Show(const std::vector<std::optional<RankFusionHelper::RecipeCell>>& recipes);
  void Clear();

  const std::vector<engine::Ref<Slot>>& activePortraits() const { return shown_; }
  Slot* Holding(const QxGukey& hero) const;  ///< null if the hero is in no slot
  Slot* FirstFree() const;                   ///< null if all are filled
  std::vector<Hero> fodderCharacters() const;

  engine::Callbacks<Slot&> onSlotTapped, onWildcardTapped;

 private:
  engine::Prototype<Slot> slot_;
  std::vector<engine::Ref<Slot>> made_, shown_;
  engine::Ref<engine::SceneObject> wildcardRoom_;  // space below the slots for the wildcard buttons
};

}  // namespace corvane
