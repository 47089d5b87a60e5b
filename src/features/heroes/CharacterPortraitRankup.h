#pragma once

#include "ui/CharacterPortraitKinds.h"
#include "ui/ToolTipXController.h"

namespace corvane {

class QxHero_FusionRecipeCell;
class QxHero_FusionRecipeCellGroupPart;
class StarRankWidget2;
enum class QxHero_FusionRecipeCellGroupPartType : std::uint8_t;

/// A slot of the recipe by which a hero rises in rank. It shows what the recipe asks for until a hero lies in it, or
/// the currency that stands in for any hero.
class CharacterPortraitContainer_Clickable_Rankup : public CharacterPortraitContainer_Clickable,
                                                    public IToolTipXInjectable {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void InjectTTX(ToolTipXController& controller) override { tooltip_ = &controller; }

  void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1) override;
  /// Null asks for nothing. The description is what its tooltip says.
  void setRecipe(std::shared_ptr<const QxHero_FusionRecipeCell> recipe, std::string description);
  const std::shared_ptr<const QxHero_FusionRecipeCell>& Recipe() const { return recipe_; }
  /// The currency lies in it.
  void SetWildcarded(bool wildcarded);
  void SetSelected(bool selected);

  engine::Callbacks<CharacterPortraitContainer_Clickable_Rankup&> onClick;
  engine::Callbacks<CharacterPortraitContainer_Clickable_Rankup&> onMythicWildcard;

  /// What the recipe takes of the currency in place of a hero: a group of its own. Null when no currency will do.
  static const QxHero_FusionRecipeCellGroupPart* GetWildcardPart(const QxHero_FusionRecipeCell& recipe);
  static std::int64_t GetCostFromPart(const QxHero_FusionRecipeCellGroupPart& part);

 private:
  void HideRequirements();
  void TurnOn(QxHero_FusionRecipeCellGroupPartType type, const std::string& data, bool isAscended);
  void ShowWildcardPrice(std::int64_t cost);
  static void ShowPicture(const engine::Ref<engine::Image>& image, const char* bundle, const std::string& sprite);
  static void ShowText(const engine::Ref<engine::Text>& label, const std::string& text);

  engine::Ref<engine::SceneObject> container_, selected_, max_;
  engine::Ref<engine::Image> archetype_, element_, faction_, requiredLevelBadge_, wildcardPortrait_;
  engine::Ref<engine::Text> natstars_, requiredLevel_, wildcardMiniIcon_, wildcardCurrencyCost_;
  engine::Ref<StarWidget> starRankWidget_;
  engine::Ref<engine::Button> useWildcardButton_;
  engine::Ref<ToolTipXController> tooltip_;

  std::shared_ptr<const QxHero_FusionRecipeCell> recipe_;
  bool wildcardable_ = false;
};

}  // namespace corvane
