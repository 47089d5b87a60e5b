#pragma once

#include <unordered_map>

#include "engine/scene/Ref.h"
#include "features/fusion/FusionState.h"
#include "features/heroes/RankFusionHelper.h"

namespace corvane {

/// Raises a hero's rank by a recipe. Each slot requires a certain hero. Some accept a currency instead.
class FusionState_RankUp final : public FusionState {
 public:
  using FusionState::FusionState;
  FusionStateEnum state() const override { return FusionStateEnum::Ranking; }
  void OnSlotTapped(Slot& slot) override;
  void OnWildcardTapped(Slot& slot) override;
  void toggleMaterialCharacter(const Hero& hero, bool selected) override;

 private:
  struct CharacterCheckFuncEligibility {
    std::vector<RankFusionHelper::PartType> exceededTypes;
    bool isMatch = false;
  };
  struct Cell {
    RankFusionHelper::RecipeCell recipe;
    // All of the right type, including those that are too weak.
    std::unordered_map<QxGukey, CharacterCheckFuncEligibility> heroes;
    bool isWildcarded = false;
  };

  void EnterState() override;
  void LeaveState() override;
  bool Eligible() const override;
  bool CheckTrueEligibility() override;
  void SendRequest() override;
  std::int64_t GetCost() const override;
  Rules<CharacterFilter> GetChooserFilters() const override;
  bool IsShownButBusy(const Character& hero) const override;
  std::span<const CheckFusionMaterialTypes> ChecksToExclude() const override;
  std::optional<Progress> GetProgress() const override;

  void LayOutRecipe();
  std::unordered_map<QxGukey, CharacterCheckFuncEligibility> HeroesFor(
      const RankFusionHelper::RecipeCell& recipe) const;
  bool IsShown(const Character& hero) const;
  bool IsRankWispRecipe() const;
  void CheckAlternateR2Recipes(const Hero& hero, bool selected);
  void GiveBackAll();
  Cell* CellOf(const Slot* slot);
  const Cell* CellOf(const Slot* slot) const { return const_cast<FusionState_RankUp*>(this)->CellOf(slot); }
  /// Returns null if the hero fits no free slot.
  Slot* FindSlotFor(const Character& hero) const;
  void Place(Slot& slot, const Hero& hero);
  void Select(Slot* slot);

  RankFusionHelper helper_;
  std::vector<Cell> cells_;  // one per slot
  engine::Ref<Slot> selectedPortrait_;
};

}  // namespace corvane
