#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Binding.h"
#include "features/heroes/RankFusionHelper.h"

namespace corvane {

class CharacterPortraitContainer_Clickable_Rankup;

/// The row of slots for the heroes that are given. It is as long as it has to be.
class MaterialSlots : public engine::Component {
 public:
  using Slot = CharacterPortraitContainer_Clickable_Rankup;
  using Hero = std::shared_ptr<Character>;

  void Bind(engine::Binding& bind) override;

  /// Empty ones, each with what it asks for.
  void Show(const std::vector<std::optional<RankFusionHelper::RecipeCell>>& recipes);
  void Clear();

  const std::vector<engine::Ref<Slot>>& activePortraits() const { return shown_; }
  Slot* Holding(const QxGukey& hero) const;  ///< null when it lies in none
  Slot* FirstFree() const;                   ///< null when all are filled
  std::vector<Hero> fodderCharacters() const;

  engine::Callbacks<Slot&> onSlotTapped, onWildcardTapped;

 private:
  engine::Prototype<Slot> slot_;
  std::vector<engine::Ref<Slot>> made_, shown_;
  engine::Ref<engine::SceneObject> wildcardRoom_;  // below the slots, for their buttons
};

}  // namespace corvane
