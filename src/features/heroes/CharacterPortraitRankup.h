#pragma once

#include <optional>

#include "features/heroes/RankFusionHelper.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/texts/ToolTipXController.h"

namespace corvane {

/// A slot of the recipe for a hero's next rank. Shows the requirements until it holds a hero, or the currency that can
/// replace any hero.
class CharacterPortraitContainer_Clickable_Rankup : public CharacterPortraitContainer_Clickable,
                                                    public IToolTipXInjectable {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void InjectTTX(ToolTipXController& controller) override { tooltip_ = &controller; }

  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  /// Also sets the tooltip, which explains the requirements. `nullopt` clears the slot.
  void setRecipe(std::optional<RankFusionHelper::RecipeCell> recipe);
  const std::optional<RankFusionHelper::RecipeCell>& Recipe() const { return recipe_; }
  /// Shows the currency in place of a hero.
  void SetWildcarded(bool wildcarded);
  void SetSelected(bool selected);

  engine::Callbacks<CharacterPortraitContainer_Clickable_Rankup&> onClick;
  engine::Callbacks<CharacterPortraitContainer_Clickable_Rankup&> onMythicWildcard;

 private:
  void HideRequirements();
  void TurnOn(const RankFusionHelper::RecipeCellGroupPart& part, bool isAscended);
  void ShowWildcardPrice(std::int32_t cost);
  static void ShowPicture(const engine::Ref<engine::Image>& image, const char* bundle, const std::string& sprite);
  static void ShowText(const engine::Ref<engine::Text>& label, const std::string& text);

  engine::Ref<engine::SceneObject> container_, selected_, max_;
  engine::Ref<engine::Image> archetype_, element_, faction_, requiredLevelBadge_, wildcardPortrait_;
  engine::Ref<engine::Text> natstars_, requiredLevel_, wildcardMiniIcon_, wildcardCurrencyCost_;
  engine::Ref<StarWidget> starRankWidget_;
  engine::Ref<engine::Button> useWildcardButton_;
  engine::Ref<ToolTipXController> tooltip_;

  std::optional<RankFusionHelper::RecipeCell> recipe_;
  bool wildcardable_ = false;
};

}  // namespace corvane
