#include "features/fusion/FusionModes.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "battle/units/Character.h"
#include "features/fusion/MaterialSlots.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using Recipes = std::vector<std::optional<RankFusionHelper::RecipeCell>>;

constexpr std::int32_t mostMaterials = 6;
constexpr std::int32_t mostTeachers = 7;

std::string MarksIcon() { return CurrencySprite("soft_currency"); }

}  // namespace

// --- no hero ---

void FusionState_Empty::EnterState() {
  screen_.characterChooser->SetMinSelectedCharacters(0);
  screen_.characterChooser->SetMaxSelectedCharacters(1);
  screen_.characterChooser->ClearSelectedCharacters();
}

bool FusionState_Empty::IsShownButBusy(const Character& hero) const {
  return !IsHeroUsableAsFusionTarget(hero) || hero.EntityData().isRankHero;
}

// --- training ---

void FusionState_Training::ShowSlots(std::int32_t count) {
  screen_.characterChooser->SetMinSelectedCharacters(0);
  screen_.characterChooser->SetMaxSelectedCharacters(count + 1);  // plus the target
  screen_.materials->Show(Recipes(static_cast<std::size_t>(std::max(count, 0))));
}

void FusionState_Training::ShowPrice() const {
  const std::int64_t cost = GetCost();
  if (cost > 0)
    NullSafeSetTextFromLoc(screen_.buttonText, ButtonText() + "_with_price", {MarksIcon(), cost});
  else
    NullSafeSetTextFromLoc(screen_.buttonText, ButtonText(), {cost});
}

void FusionState_Training::EnterState() {
  skillsLeft_ = targetCharacter_->SkillupsLeft();
  skillMatsSelected_ = 0;
  ShowSlots(mostMaterials);
  ShowPrice();
}

bool FusionState_Training::Eligible() const { return !screen_.materials->fodderCharacters().empty(); }

std::int64_t FusionState_Training::GetCost() const {
  std::int64_t cost = 0;
  for (const Hero& hero : screen_.materials->fodderCharacters())
    cost += PriceOf(Character::GetTrainOfferID(*targetCharacter_, *hero));
  return cost;
}

void FusionState_Training::toggleMaterialCharacter(const Hero& hero, bool selected) {
  FusionState::toggleMaterialCharacter(hero, selected);
  ShowPrice();
  if (!hero->EntityData().isSkillHero) return;
  skillMatsSelected_ += selected ? 1 : -1;
  if (selected && skillsLeft_ < skillMatsSelected_) TellPlayer("fusion_warning_title", "fusion_warning_skillwisp");
}

bool FusionState_Training::TakesRankXp() const {
  const Character& target = *targetCharacter_;
  return !target.IsMaxRankXP() && (target.Rank > 1 || (target.Stars == 6 && target.IsMaxLevel()));
}

bool FusionState_Training::IsShownButBusy(const Character& hero) const {
  const HeroData& data = hero.EntityData();
  if (data.isRankHero) return true;
  if (data.isRankXpHero) return !TakesRankXp();
  return data.isSkillHero && targetCharacter_->isMaxSkilled();
}

void FusionState_Training::SendRequest() {
  if (!targetCharacter_ || !Eligible()) return;
  QxHero_FusionRequest request;
  request.targetHeroId = targetCharacter_->uniqueID;
  request.heroIds = MaterialIDs();
  Send(std::move(request), [this](QxHero_FusionResponse& response) {
    OnRequestSuccess(nullptr, state() == FusionStateEnum::SkillUp ? 0 : response.bonusXPMultiplier);
  });
}

// --- rank experience ---

std::pair<float, std::string> RankProgress(const Character& hero, std::int64_t addedRankXP) {
  const std::int64_t total = hero.RankXP + addedRankXP, most = hero.GetMaxRankXPForRank();
  float percent = 1;
  if (total < most) {
    percent = static_cast<float>(total) / static_cast<float>(most);
    if (percent > 0) percent = std::max(percent, 0.001f);
  }
  const auto name = [](std::int32_t rank) { return Localized("rank_" + std::to_string(rank)); };
  return {percent, hero.isMaxRank() ? Localized("fusion_newrank_max", {hero.Rank})
                                    : Localized("fusion_newrank", {name(hero.Rank), name(hero.Rank + 1)})};
}

bool FusionState_RankXpUp::IsShownButBusy(const Character& hero) const { return !hero.EntityData().isRankXpHero; }

std::optional<FusionState::Progress> FusionState_RankXpUp::GetProgress() const {
  std::int64_t added = 0;
  for (const Hero& hero : screen_.materials->fodderCharacters()) added += hero->EntityData().rankXp;
  auto [percent, text] = RankProgress(*targetCharacter_, added);
  return Progress{percent, std::move(text)};
}

// --- abilities ---

void FusionState_SkillUp::EnterState() {
  ShowSlots(std::min(targetCharacter_->SkillupsLeft(), mostTeachers));
  ShowPrice();
}

void FusionState_SkillUp::toggleMaterialCharacter(const Hero& hero, bool selected) {
  FusionState::toggleMaterialCharacter(hero, selected);
  ShowPrice();
}

bool FusionState_SkillUp::IsShownButBusy(const Character& hero) const {
  const HeroData& data = hero.EntityData();
  if (data.isRankXpHero) return !TakesRankXp();
  return !data.isSkillHero && hero.Archetype != targetCharacter_->Archetype;
}

// --- evolution ---

void FusionState_Evolve::EnterState() {
  const std::int32_t stars = targetCharacter_->Stars;
  screen_.characterChooser->SetMinSelectedCharacters(0);
  screen_.characterChooser->SetMaxSelectedCharacters(stars + 1);
  const auto sameStars =
      RankFusionHelper::RecipeCell::FactoryFromRequirement("stars:" + std::to_string(stars), nullptr);
  screen_.materials->Show(Recipes(static_cast<std::size_t>(std::max(stars, 0)), sameStars));
  ShowPrice();
}

void FusionState_Evolve::ShowPrice() const {
  NullSafeSetTextFromLoc(screen_.buttonText, "fusion_evolution_button_with_price", {MarksIcon(), GetCost()});
}

bool FusionState_Evolve::Eligible() const { return targetCharacter_ && !screen_.materials->FirstFree(); }

void FusionState_Evolve::OnIneligibleClick() {
  TellPlayer("fusion_evolution_error", "fusion_evolution_insufficient_materials");
}

std::int64_t FusionState_Evolve::GetCost() const {
  const Table& stars = GameData::Current().heroStarsData;
  const auto position = static_cast<std::size_t>(targetCharacter_->Stars);
  return position < stars.Size() ? PriceOf(stars[position].GetOr("evolutionOffer", "")) : 0;
}

bool FusionState_Evolve::IsShownButBusy(const Character& hero) const {
  const Character& target = *targetCharacter_;
  return !IsHeroUsableInEvolution(target, hero) && (target.isMaxSkilled() || !IsHeroUsableInTraining(target, hero));
}

void FusionState_Evolve::SendRequest() {
  if (!Eligible()) return;
  QxHero_EvolveRequest request;
  request.targetHeroId = targetCharacter_->uniqueID;
  request.heroIds = MaterialIDs();
  Send(std::move(request), [this, stars = targetCharacter_->Stars + 1](QxHero_EvolveResponse&) {
    if (stars >= GameData::Current().gameDefs.Get<std::int32_t>("chatEvent_evolutionStarsThreshold"))
      EventManager::Fire(HeroNews(HeroNews::Kind::Evolved, targetCharacter_, {}, stars));
    OnRequestSuccess();
  });
}

}  // namespace corvane
