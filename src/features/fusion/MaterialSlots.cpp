/*
 * Keeps a growing pool of slot copies and shows as many of them as the recipe list has entries.
 * Show must run before the lookups, since Holding, FirstFree and fodderCharacters walk just the
 * shown slots, in recipe order. Taps on a copy are passed on through the panel's own two
 * callbacks.
 */
#include "features/fusion/MaterialSlots.h"

#include <algorithm>

#include "battle/units/Character.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {

void MaterialSlots::Bind(engine::Binding& bind) {
  bind("slot", slot_);
  bind("wildcardRoom", wildcardRoom_, engine::Need::Optional);
}

void MaterialSlots::Show(const std::vector<std::optional<RankFusionHelper::RecipeCell>>& recipes) {
  // Slots are copied only when the pool is too small and are then reused. After a list of 4 and
  // then one of 2, made_ still holds 4 and shown_ the first 2.
  while (made_.size() < recipes.size()) {
    Slot& slot = slot_.Copy(&Object());
    slot.onClick.Add([this](Slot& tapped) { onSlotTapped(tapped); });
    slot.onMythicWildcard.Add([this](Slot& tapped) { onWildcardTapped(tapped); });
    made_.emplace_back(&slot);
  }
  shown_.assign(made_.begin(), made_.begin() + std::ssize(recipes));
  for (std::size_t i = 0; i < made_.size(); ++i) {
    made_[i]->Object().SetActive(i < recipes.size());
    made_[i]->SetSelected(false);
    made_[i]->setRecipe(i < recipes.size() ? recipes[i] : std::nullopt);
  }
  SafeSetActive(wildcardRoom_,
                std::ranges::any_of(recipes, [](const auto& recipe) { return recipe && recipe->GetWildcardPart(); }));
}

void MaterialSlots::Clear() {
  // Covers the hidden slots of the pool too, not just the shown ones.
  for (const auto& slot : made_)
    if (slot->GetCharacter()) slot->setCharacter(nullptr);
}

MaterialSlots::Slot* MaterialSlots::Holding(const QxGukey& hero) const {
  for (const auto& slot : shown_)
    if (slot->GetCharacter() && slot->GetCharacter()->uniqueID == hero) return slot.Get();
  return nullptr;
}

MaterialSlots::Slot* MaterialSlots::FirstFree() const {
  for (const auto& slot : shown_)
    if (!slot->GetCharacter()) return slot.Get();
  return nullptr;
}

std::vector<MaterialSlots::Hero> MaterialSlots::fodderCharacters() const {
  std::vector<Hero> heroes;
  for (const auto& slot : shown_)
    if (slot->GetCharacter()) heroes.push_back(slot->GetCharacter());
  return heroes;
}

}  // namespace corvane
