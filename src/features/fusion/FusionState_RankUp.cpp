#include "features/fusion/FusionState_RankUp.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "account/items/ItemTexts.h"
#include "battle/units/Character.h"
#include "features/fusion/FusionMaterialChecks.h"
#include "features/fusion/FusionModes.h"
#include "features/fusion/MaterialSlots.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "features/heroes/events.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "protocol/hero.h"
#include "protocol/quest.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using PartType = RankFusionHelper::PartType;

constexpr const char* rankWispRecipe = "rankwisp_r2";
constexpr const char* wildcards = "shard_hero_rank_wildcard_mythic";

/// Returns the warning for a hero that exceeds a requirement.
const char* WarningFor(PartType type) {
  switch (type) {
    case PartType::Level:
      return "fusion_rankup_warning_level";
    case PartType::Rank:
      return "fusion_rankup_warning_rank";
    case PartType::Stars:
      return "fusion_rankup_warning_stars";
    default:
      return "fusion_rankup_warning_natstars";
  }
}

}  // namespace

// --- recipe ---

void FusionState_RankUp::EnterState() {
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "openrankfusion"));
  helper_.InitForHero(*targetCharacter_);
  LayOutRecipe();
}

void FusionState_RankUp::LeaveState() { Select(nullptr); }

void FusionState_RankUp::LayOutRecipe() {
  Select(nullptr);
  cells_.clear();
  std::vector<std::optional<RankFusionHelper::RecipeCell>> recipes;
  if (helper_.row)
    for (const auto& recipe : helper_.row->requirements) {
      cells_.push_back({recipe, HeroesFor(recipe)});
      recipes.emplace_back(recipe);
    }
  screen_.characterChooser->SetMinSelectedCharacters(0);
  screen_.characterChooser->SetMaxSelectedCharacters(static_cast<int>(cells_.size()) + 1);
  screen_.materials->Show(recipes);
  NullSafeSetTextFromLoc(screen_.buttonText, "fusion_rankup_button_with_price",
                         {CurrencySprite("soft_currency"), GetCost()});
}

std::unordered_map<QxGukey, FusionState_RankUp::CharacterCheckFuncEligibility> FusionState_RankUp::HeroesFor(
    const RankFusionHelper::RecipeCell& recipe) const {
  std::unordered_map<QxGukey, CharacterCheckFuncEligibility> heroes;
  for (const Hero& hero : LocalPlayer().getAllHeroes()) {
    auto match = recipe.MatchesCharacter(*hero);
    const bool isMatch = match.matches || (targetCharacter_->Rank == 1 && hero->EntityData().isRankHero);
    if (isMatch || match.meetsImportant) heroes[hero->uniqueID] = {std::move(match.exceededRecipeTypes), isMatch};
  }
  return heroes;
}

bool FusionState_RankUp::IsRankWispRecipe() const {
  return helper_.row && EqualsIgnoringCase(helper_.row->recipeID, rankWispRecipe);
}

std::int64_t FusionState_RankUp::GetCost() const { return targetCharacter_ && helper_.row ? helper_.row->goldCost : 0; }

FusionState_RankUp::Cell* FusionState_RankUp::CellOf(const Slot* slot) {
  const auto& slots = screen_.materials->activePortraits();
  const auto place = std::ranges::find(slots, slot, &engine::Ref<Slot>::Get) - slots.begin();
  return static_cast<std::size_t>(place) < cells_.size() ? &cells_[static_cast<std::size_t>(place)] : nullptr;
}

// --- suitable heroes ---

Rules<CharacterFilter> FusionState_RankUp::GetChooserFilters() const {
  return {std::make_shared<CharacterFilter_Delegate>(
      std::vector<CharacterFilter_Delegate::Condition>{[this](const Character& hero) { return IsShown(hero); }})};
}

bool FusionState_RankUp::IsShown(const Character& hero) const {
  if (hero.uniqueID == targetCharacter_->uniqueID) return true;
  if (hero.EntityData().isRankXpHero && !targetCharacter_->IsMaxRankXP()) return true;
  if (const Cell* cell = CellOf(selectedPortrait_.Get())) return cell->heroes.contains(hero.uniqueID);
  return std::ranges::any_of(cells_, [&](const Cell& cell) { return cell.heroes.contains(hero.uniqueID); });
}

bool FusionState_RankUp::IsShownButBusy(const Character& hero) const {
  if (hero.EntityData().isRankXpHero) return false;
  const auto fits = [&](const Slot* slot) {
    const Cell* cell = CellOf(slot);
    const auto found = cell ? cell->heroes.find(hero.uniqueID) : decltype(cell->heroes.end())();
    return cell && found != cell->heroes.end() && found->second.isMatch;
  };
  if (selectedPortrait_) return screen_.materials->Holding(hero.uniqueID) || !fits(selectedPortrait_.Get());
  return std::ranges::none_of(screen_.materials->activePortraits(),
                              [&](const auto& slot) { return !slot->GetCharacter() && fits(slot.Get()); });
}

FusionState::Slot* FusionState_RankUp::FindSlotFor(const Character& hero) const {
  if (selectedPortrait_)
    return !selectedPortrait_->GetCharacter() && CellOf(selectedPortrait_.Get())->heroes.contains(hero.uniqueID)
               ? selectedPortrait_.Get()
               : nullptr;
  for (const auto& slot : screen_.materials->activePortraits()) {
    const auto& heroes = CellOf(slot.Get())->heroes;
    const auto found = heroes.find(hero.uniqueID);
    if (!slot->GetCharacter() && found != heroes.end() && found->second.isMatch) return slot.Get();
  }
  return nullptr;
}

// --- choosing heroes ---

void FusionState_RankUp::GiveBackAll() {
  for (const Hero& hero : screen_.materials->fodderCharacters())
    screen_.characterChooser->DeselectCharacterWithID(hero->uniqueID);
  screen_.materials->Clear();
}

/// A single rank hero can replace all other heroes needed for rank 2.
void FusionState_RankUp::CheckAlternateR2Recipes(const Hero& hero, bool selected) {
  if (!hero->EntityData().isRankHero || targetCharacter_->Rank != 1 || selected == IsRankWispRecipe()) return;
  GiveBackAll();
  if (selected) helper_.InitForRecipe(*targetCharacter_, rankWispRecipe);
  if (!selected || !helper_.row) helper_.InitForHero(*targetCharacter_);
  LayOutRecipe();
}

void FusionState_RankUp::toggleMaterialCharacter(const Hero& hero, bool selected) {
  CheckAlternateR2Recipes(hero, selected);
  auto& chooser = *screen_.characterChooser;
  const bool isNew = selected && !screen_.materials->Holding(hero->uniqueID) &&
                     std::ranges::count(chooser.SelectedCharacterIDs(), hero->uniqueID) > 0;
  if (!isNew) return FusionState::toggleMaterialCharacter(hero, selected);

  Slot* slot = FindSlotFor(*hero);
  if (!slot) return chooser.DeselectCharacterWithID(hero->uniqueID);
  const auto& exceeded = CellOf(slot)->heroes.at(hero->uniqueID).exceededTypes;
  if (exceeded.empty()) return Place(*slot, hero);

  std::string message = Localized("fusion_rankup_warning_start", {Localized(hero->GetName(false, true))});
  for (const PartType type : exceeded) message += '\n' + Localized(WarningFor(type));
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "fusion_rankup_warning_title",
       .message = std::move(message),
       .onConfirmed = Bound(slot,
                            [this, slot, hero] {
                              Place(*slot, hero);
                              screen_.RefreshBusyHeroes();
                            }),
       .onCancelled = Bound(slot, [this, hero] { screen_.characterChooser->DeselectCharacterWithID(hero->uniqueID); }),
       .showsCancelButton = true});
}

void FusionState_RankUp::Place(Slot& slot, const Hero& hero) {
  if (Cell* cell = CellOf(&slot); cell && cell->isWildcarded) OnWildcardTapped(slot);
  slot.setCharacter(hero);
  MaterialsChanged();
}

// --- slots ---

void FusionState_RankUp::Select(Slot* slot) {
  if (selectedPortrait_) selectedPortrait_->SetSelected(false);
  selectedPortrait_ = slot;
  if (slot) slot->SetSelected(true);
}

void FusionState_RankUp::OnSlotTapped(Slot& slot) {
  if (slot.GetCharacter()) return FusionState::OnSlotTapped(slot);
  const Cell* cell = CellOf(&slot);
  if (cell && cell->isWildcarded)
    OnWildcardTapped(slot);
  else
    Select(selectedPortrait_.Get() == &slot ? nullptr : &slot);
  screen_.characterChooser->SetFilters(GetChooserFilters());
  screen_.RefreshBusyHeroes();
}

void FusionState_RankUp::OnWildcardTapped(Slot& slot) {
  Cell* cell = CellOf(&slot);
  const auto* price = cell ? cell->recipe.GetWildcardPart() : nullptr;
  if (!price) return;
  if (!cell->isWildcarded) {
    std::int64_t needed = price->number;
    for (const Cell& other : cells_)
      if (other.isWildcarded) needed += other.recipe.GetWildcardPart()->number;
    if (LocalPlayer().currency.getCurrency(wildcards) < needed)
      return TellPlayer("fusion_rankup_insufficient_wildcard_title", "fusion_rankup_insufficient_wildcard_msg");
  }
  cell->isWildcarded = !cell->isWildcarded;
  slot.SetWildcarded(cell->isWildcarded);
  MaterialsChanged();
}

// --- request ---

bool FusionState_RankUp::Eligible() const {
  return targetCharacter_ && !cells_.empty() &&
         std::ranges::all_of(screen_.materials->activePortraits(), [this](const auto& slot) {
           return slot->GetCharacter() || CellOf(slot.Get())->isWildcarded;
         });
}

std::span<const CheckFusionMaterialTypes> FusionState_RankUp::ChecksToExclude() const {
  static constexpr CheckFusionMaterialTypes excluded[] = {CheckFusionMaterialTypes::HigherStar,
                                                          CheckFusionMaterialTypes::HigherQuality};
  return excluded;
}

bool FusionState_RankUp::CheckTrueEligibility() {
  if (!FusionState::CheckTrueEligibility()) return false;
  const Character& hero = *targetCharacter_;
  const std::pair<bool, const char*> conditions[] = {
      {hero.isMaxStar(), "maxStars"},    {hero.IsMaxLevel(), "maxLevel"},
      {!hero.isMaxRank(), "notMaxRank"}, {hero.isMaxSkilled(), "maxSkill"},
      {hero.IsAscended, "ascended"},     {hero.IsMaxRankXP() || IsRankWispRecipe(), "maxRankXP"}};
  std::string missing;
  for (const auto& [holds, name] : conditions)
    if (!holds) missing += '\n' + Localized(std::string("fusion_rankup_eligibility_check_line_") + name);
  if (missing.empty()) return true;
  ScreenDirector::Director().PopAllDialogs();
  TellPlayer("fusion_rankup_eligibility_title",
             Localized("fusion_rankup_eligibility_check_line_initial", {hero.LocalizedName()}) + missing);
  return false;
}

void FusionState_RankUp::SendRequest() {
  if (!Eligible())
    return Logger::Error("Attempting to send rankup request with invalid fodder", Logger::LocalAndRemote);
  QxHero_RankUpRequest request;
  request.targetHeroId = targetCharacter_->uniqueID;
  request.heroIds = MaterialIDs();
  for (std::size_t i = 0; i < cells_.size(); ++i)
    if (cells_[i].isWildcarded) request.wildcardedParts.push_back(static_cast<std::int32_t>(i));
  request.recipeID = helper_.row->recipeID;
  Send(std::move(request), [this](QxHero_RankUpResponse&) {
    EventManager::Fire(HeroNews(HeroNews::Kind::RankedUp, targetCharacter_, {}, targetCharacter_->Rank));
    OnRequestSuccess("fusion_increase_rank_up");
  });
}

std::optional<FusionState::Progress> FusionState_RankUp::GetProgress() const {
  auto [percent, text] = RankProgress(*targetCharacter_, 0);
  return Progress{percent, std::move(text)};
}

}  // namespace corvane
