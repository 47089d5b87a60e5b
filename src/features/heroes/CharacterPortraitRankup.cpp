#include "features/heroes/CharacterPortraitRankup.h"

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "gamedata/HeroLookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;
using Part = RankFusionHelper::RecipeCellGroupPart;
using PartType = RankFusionHelper::PartType;

namespace {

constexpr const char* wildcardCurrency = "shard_hero_rank_wildcard_mythic";
constexpr float tooExpensiveOpacity = 0.55f;

}  // namespace

void CharacterPortraitContainer_Clickable_Rankup::Bind(engine::Binding& bind) {
  CharacterPortraitContainer_Clickable::Bind(bind);
  bind("h_container", container_, Need::Optional);
  bind("h_selected", selected_, Need::Optional);
  bind("h_max", max_, Need::Optional);
  bind("h_archetype", archetype_, Need::Optional);
  bind("h_element", element_, Need::Optional);
  bind("h_faction", faction_, Need::Optional);
  bind("h_levelBadge", requiredLevelBadge_, Need::Optional);
  bind("h_level", requiredLevel_, Need::Optional);
  bind("h_natstars", natstars_, Need::Optional);
  bind("h_starRankWidget", starRankWidget_, Need::Optional);
  bind("h_wildcardMiniIcon", wildcardMiniIcon_, Need::Optional);
  bind("h_wildcardCurrencyCost", wildcardCurrencyCost_, Need::Optional);
  bind("h_wildcardPortrait", wildcardPortrait_, Need::Optional);
  bind("h_useWildcardButton", useWildcardButton_, Need::Optional);
}

void CharacterPortraitContainer_Clickable_Rankup::OnCreated() {
  CharacterPortraitContainer_Clickable::OnCreated();
  Button().onClick.Add([this] { onClick(*this); });
  if (useWildcardButton_) useWildcardButton_->onClick.Add(Bound(this, [this] { onMythicWildcard(*this); }));
}

void CharacterPortraitContainer_Clickable_Rankup::setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier) {
  SafeSetActive(container_, !hero);
  SafeSetActive(wildcardPortrait_, false);
  SafeSetActive(useWildcardButton_, !hero && wildcardable_);
  SafeSetActive(wildcardCurrencyCost_, !hero && wildcardable_);
  CharacterPortraitContainer_Clickable::setCharacter(std::move(hero), rankModifier);
}

void CharacterPortraitContainer_Clickable_Rankup::SetSelected(bool selected) { SafeSetActive(selected_, selected); }

// --- requirements ---

void CharacterPortraitContainer_Clickable_Rankup::HideRequirements() {
  for (const auto& image : {archetype_, element_, faction_, requiredLevelBadge_, wildcardPortrait_, factorImage_})
    SafeSetActive(image, false);
  for (const auto& text : {natstars_, requiredLevel_, wildcardMiniIcon_, wildcardCurrencyCost_})
    SafeSetActive(text, false);
  SafeSetActive(max_, false);
  SafeSetActive(starRankWidget_, false);
  SafeSetActive(useWildcardButton_, false);
}

void CharacterPortraitContainer_Clickable_Rankup::setRecipe(std::optional<RankFusionHelper::RecipeCell> recipe) {
  recipe_ = std::move(recipe);
  wildcardable_ = false;
  setCharacter(nullptr);
  HideRequirements();
  if (!recipe_ || recipe_->groups.empty()) return;
  SafeRequest(tooltip_, recipe_->GetLocalizedDescription(true));
  for (const auto& group : recipe_->groups) {
    const bool isAscended =
        std::ranges::any_of(group.parts, [](const Part& it) { return it.type == PartType::Ascended; });
    for (const Part& part : group.parts) TurnOn(part, isAscended);
  }
}

void CharacterPortraitContainer_Clickable_Rankup::TurnOn(const Part& part, bool isAscended) {
  const std::string& data = part.data;
  const auto showStars = [&](int stars, int rank, StarRankWidgetColor color) {
    if (starRankWidget_) starRankWidget_->SetStars(stars, rank, color);
    SafeSetActive(starRankWidget_, true);
  };
  switch (part.type) {
    case PartType::NatStars:
      return ShowText(natstars_, Localized("natstars_" + data));
    case PartType::RankUnlocked:
      TurnOn({PartType::Level, "60", 60}, isAscended);
      return TurnOn({PartType::Stars, "6", 6}, isAscended);
    case PartType::Ascended:
      return;  // the other parts of the group show it
    case PartType::Wildcard:
      wildcardable_ = true;
      ShowText(wildcardMiniIcon_, Localized("fusion_rankup_wildcard"));
      return ShowWildcardPrice(part.number);
    case PartType::Archetype:
      if (const HeroData* hero = FindHero(data + "_light"))
        ShowPicture(archetype_, "atlas-avatars", isAscended ? hero->bundleAscended : hero->bundle);
      return;
    case PartType::Rank:
      return showStars(6, part.number, StarRankWidgetColor::Normal);
    case PartType::Level:
      ShowText(requiredLevel_, data);
      return ShowPicture(requiredLevelBadge_, "shared-dynamic", "levelBadgeAny");
    case PartType::Stars:
      return showStars(part.number, 1, isAscended ? StarRankWidgetColor::HighRank : StarRankWidgetColor::Normal);
    case PartType::Faction:
      return ShowPicture(faction_, "atlas-avatars", "fusion_" + data);
    case PartType::Max:
      return SafeSetActive(max_, true);
    case PartType::Element:
      return ShowPicture(element_, "atlas-avatars",
                         "fusion_" + (data == "Dark"    ? "chaos"
                                      : data == "Light" ? "order"
                                                        : data));
    case PartType::Gold:
      break;
  }
  Logger::Error("Nothing shows the requirement " + std::to_string(static_cast<int>(part.type)), Logger::LocalAndRemote);
}

void CharacterPortraitContainer_Clickable_Rankup::ShowPicture(const engine::Ref<engine::Image>& image,
                                                              const char* bundle, const std::string& sprite) {
  SafeSetSpriteAsync(image, bundle, sprite, {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  SafeSetActive(image, true);
}

void CharacterPortraitContainer_Clickable_Rankup::ShowText(const engine::Ref<engine::Text>& label,
                                                           const std::string& text) {
  NullSafeSetText(label, text);
  SafeSetActive(label, true);
}

// --- currency in place of a hero ---

void CharacterPortraitContainer_Clickable_Rankup::ShowWildcardPrice(std::int32_t cost) {
  if (!useWildcardButton_) return;
  SafeSetActive(useWildcardButton_, true);
  const bool canPay = LocalPlayer().currency.getCurrency(wildcardCurrency) >= cost;
  useWildcardButton_->Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(canPay ? 1 : tooExpensiveOpacity);
  if (engine::Text* label = GetTextLabel(useWildcardButton_))
    label->SetText(
        Localized("fusion_rankup_wildcard_amount_use", {CurrencyTextControl::GetPrettyStringForNumber(cost, true)}));
}

void CharacterPortraitContainer_Clickable_Rankup::SetWildcarded(bool wildcarded) {
  setCharacter(nullptr);
  const Part* wildcard = recipe_ ? recipe_->GetWildcardPart() : nullptr;
  if (!wildcard) return Logger::Error("Wildcard set for non-wildcardable recipe", Logger::LocalAndRemote);
  SafeSetActive(wildcardPortrait_, wildcarded);
  SafeSetActive(container_, !wildcarded);
  SafeSetActive(useWildcardButton_, !wildcarded);
  SafeSetActive(wildcardCurrencyCost_, wildcarded);
  NullSafeSetTextFromLoc(wildcardCurrencyCost_, "fusion_rankup_wildcard_amount",
                         {CurrencyTextControl::GetPrettyStringForNumber(wildcard->number, true)});
}

}  // namespace corvane
