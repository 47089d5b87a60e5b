#include "features/crafting/HeroCraftingScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Gold.h"
#include "account/events.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/friends/FriendsManager.h"
#include "features/fusion/FusionMaterialChecks.h"
#include "features/heroes/BusyHeroes.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/events.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/store/StorePresenter.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/inventory.h"
#include "ui/controls/EffectTriggers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void HeroCraftingScreenController::Open(const HeroCraftingRecipePtr& recipe) {
  ScreenDirector::Director().PushScreenWithKey(
      "HeroCrafting", [recipe](HeroCraftingScreenController& screen) { screen.SetRecipe(recipe); });
}

void HeroCraftingScreenController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("characterChooser", characterChooser_);
  bind("templateContainers", templateContainers_, Required, 4);
  bind("requirementContainers", requirementContainers_, Required, 4);
  bind("evolvePanelEvolveButton", evolvePanelEvolveButton_);
  bind("evolvePanelEvolveButtonText", evolvePanelEvolveButtonText_, Optional);
  bind("evolvePanelUndeadEvolveButton", evolvePanelUndeadEvolveButton_);
  bind("evolvePanelUndeadEvolveButtonText", evolvePanelUndeadEvolveButtonText_, Optional);
  bind("collectButton", collectButton_);
  bind("heroViewer", heroViewer_);
  bind("fusionVFXAnimator", fusionVFXAnimator_, Optional);
  bind("targetHero", targetHero_);
  bind("heroInfoRoot", heroInfoRoot_, Optional);
  bind("heroInfoFactorImage", heroInfoFactorImage_, Optional);
  bind("heroInfoStars", heroInfoStars_, Optional);
  bind("heroInfoName", heroInfoName_, Optional);
}

void HeroCraftingScreenController::OnCreated() {
  evolvePanelEvolveButton_->onClick.Add([this] { OnCraftClicked(); });
  evolvePanelUndeadEvolveButton_->onClick.Add([this] { OnUndeadCraftClicked(); });
  collectButton_->onClick.Add([] { ScreenDirector::Director().PopScreen(); });
  for (std::size_t i = 0; i < templateContainers_.size(); ++i)
    templateContainers_[i]->onPressed.Add([this, i] { DeselectCharacter(i); });
  Listen<CharacterRosterChangeMessage>([this](const auto&) { rosterChanged_ = true; });
  characterChooser_->checkFunc = [this] { return !isCrafting_; };
  characterChooser_->SetSelectWhenBusyFunc([this](const Hero& hero) { ShowWhyNotReady(*hero); });
}

void HeroCraftingScreenController::BeginScreen() {
  SafeSetActive(heroInfoRoot_, false);
  ShowButtons();
}

/// The player may have bought gold in the store.
void HeroCraftingScreenController::ScreenDidAppear() {
  ScreenController::ScreenDidAppear();
  if (!isCrafting_) ShowButtons();
}

/// Heroes can also change on other screens, after a lost answer and after a reconnect.
void HeroCraftingScreenController::OnStep() {
  if (!rosterChanged_ || !recipe_ || isCrafting_) return;
  const auto chosen = chosenHeroes_;
  refreshHeroes();
  const std::vector<QxGukey> busy = GetBusyIDsForFusionTarget();
  for (const Hero& hero : chosen)
    if (const Hero its = hero ? LocalPlayer().FindAnyHero(hero->uniqueID) : nullptr;
        its && std::ranges::count(busy, its->uniqueID) == 0)
      characterChooser_->SelectCharacter(its, true);
  ShowButtons();
}

/// Heroes can be locked and unlocked in dialogs.
void HeroCraftingScreenController::ScreenDidHideDialog() {
  if (recipe_) characterChooser_->SetBusyCharacters(GetBusyIDsForFusionTarget());
}

void HeroCraftingScreenController::SetRecipe(HeroCraftingRecipePtr recipe) {
  recipe_ = std::move(recipe);
  if (!recipe_) return;
  isCrafting_ = false;
  refreshHeroes();
  for (const auto& text : {evolvePanelEvolveButtonText_, evolvePanelUndeadEvolveButtonText_})
    NullSafeSetTextFromLoc(text, "hero_craft_button_with_price", {CurrencySprite(gold), recipe_->goldCost});
  SafeSetActive(targetHero_, true);
  targetHero_->setCharacter(recipe_->GetOutputHero());
  ShowButtons();
}

// --- available heroes ---

void HeroCraftingScreenController::refreshHeroes() {
  rosterChanged_ = false;
  const auto& wanted = recipe_->GetRequiredHeroes();
  chosenHeroes_.assign(wanted.size(), nullptr);
  for (std::size_t i = 0; i < templateContainers_.size(); ++i) {
    SafeSetActive(templateContainers_[i], i < wanted.size());
    templateContainers_[i]->setCharacter(nullptr);
  }
  for (std::size_t i = 0; i < requirementContainers_.size(); ++i) {
    SafeSetActive(requirementContainers_[i], i < wanted.size());
    if (i < wanted.size()) requirementContainers_[i]->init(wanted[i], false, false);
  }
  characterChooser_->Init({.maxSelected = static_cast<int>(wanted.size()),
                           .optionsContext = ScreenKey(),
                           .selectFunc = [this](const Hero& hero, bool) { SelectCharacter(hero); },
                           .listFunc =
                               [recipe = recipe_] {
                                 auto heroes = HeroCraftingRecipe::HeroPool();
                                 std::erase_if(heroes, [&](const Hero& it) { return !recipe->CouldBeUsed(*it); });
                                 return heroes;
                               }});
  characterChooser_->SetMinSelectedCharacters(0);
  characterChooser_->ClearSelectedCharacters();
  characterChooser_->SetBusyCharacters(GetBusyIDsForFusionTarget());
}

std::vector<QxGukey> HeroCraftingScreenController::GetBusyIDsForFusionTarget() const {
  std::vector<QxGukey> busy = LocalPlayer().getOccupiedItemIDs();
  for (const Hero& hero : HeroCraftingRecipe::HeroPool())
    if (!recipe_->CanBeUsed(*hero)) busy.push_back(hero->uniqueID);
  const auto* friends = LocalPlayer().Find<FriendsManager>();
  if (friends && !friends->GetLocalRepresentativeHeroGukey().IsEmpty())
    busy.push_back(friends->GetLocalRepresentativeHeroGukey());
  return busy;
}

void HeroCraftingScreenController::ShowWhyNotReady(const Character& hero) const {
  if (!recipe_) return;
  const auto& all = recipe_->GetRequiredHeroes();
  if (std::ranges::any_of(all, [&](const Hero& it) { return hero.meetsOrExceedsTemplate(*it); }))
    return ShowWhyBusy(hero);  // suitable, but locked or away
  const auto found = std::ranges::find_if(all, [&](const Hero& it) { return it->BaseXMLName == hero.BaseXMLName; });
  if (found == all.end()) return;
  const Character& wanted = **found;
  std::string message;
  if (wanted.IsAscended && !hero.IsAscended) message += Localized("herocrafting_notready_ascend");
  if (hero.Stars < wanted.Stars) message += Localized("herocrafting_notready_evolve", {wanted.Stars});
  if (hero.Stars <= wanted.Stars && hero.Level() < wanted.Level())
    message += Localized("herocrafting_notready_level", {wanted.Level()});
  TellPlayer("herocrafting_notready_title", std::move(message));
}

// --- chosen heroes ---

void HeroCraftingScreenController::SelectCharacter(const Hero& hero) {
  const auto& wanted = recipe_->GetRequiredHeroes();
  for (std::size_t i = 0; i < chosenHeroes_.size(); ++i)
    if (chosenHeroes_[i] && chosenHeroes_[i]->uniqueID == hero->uniqueID) return DeselectCharacter(i);
  for (std::size_t i = 0; i < chosenHeroes_.size(); ++i)
    if (!chosenHeroes_[i] && hero->meetsOrExceedsTemplate(*wanted[i])) return Put(i, hero);
  characterChooser_->DeselectCharacterWithID(hero->uniqueID);
  FloatyTextManagerReward::Tell(Localized("herocrafting_place_taken"));
}

void HeroCraftingScreenController::DeselectCharacter(std::size_t index) {
  if (isCrafting_ || index >= chosenHeroes_.size() || !chosenHeroes_[index]) return;
  characterChooser_->DeselectCharacterWithID(chosenHeroes_[index]->uniqueID);
  Put(index, nullptr);
}

void HeroCraftingScreenController::Put(std::size_t index, const Hero& hero) {
  chosenHeroes_[index] = hero;
  if (index < templateContainers_.size()) templateContainers_[index]->setCharacter(hero);
  ShowButtons();
}

bool HeroCraftingScreenController::HasAll() const {
  return !chosenHeroes_.empty() && std::ranges::count(chosenHeroes_, nullptr) == 0;
}

bool HeroCraftingScreenController::CanPay() const { return HasGold(recipe_->goldCost); }

void HeroCraftingScreenController::ShowButtons() {
  const bool isReady = HasAll() && CanPay();
  SafeSetActive(evolvePanelEvolveButton_, !isCrafting_ && isReady);
  SafeSetActive(evolvePanelUndeadEvolveButton_, !isCrafting_ && !isReady);
  SafeSetActive(collectButton_, false);
}

void HeroCraftingScreenController::OnUndeadCraftClicked() {
  if (!recipe_ || !HasAll())
    return TellPlayer("fusion_powerup_error_insufficient_materials_title",
                      "fusion_powerup_error_insufficient_materials_message");
  if (!PresentStoreContextualDialogForCurrencyID(gold, Bound(this, [this](bool) { ShowButtons(); })))
    TellPlayer("refusal_title", "store_insufficient_currency");
}

// --- crafting ---

void HeroCraftingScreenController::OnCraftClicked() {
  ConfirmFusionMaterials(*recipe_->GetOutputHero(), chosenHeroes_, Bound(this, [this] { MakeRoomAndCraft(); }));
}

/// The new hero needs free space if none of the used heroes leaves the same barracks.
void HeroCraftingScreenController::MakeRoomAndCraft() {
  const auto type = recipe_->GetOutputHero()->ActiveInventoryType();
  const auto leaving = std::ranges::count_if(chosenHeroes_, [&](const Hero& hero) {
    return hero && hero->ActiveInventoryType() == type && !LocalPlayer().checkInactiveHeroIDExists(hero->uniqueID);
  });
  if (leaving > 0) return Craft();
  BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(type, 1, Bound(this, [this] { Craft(); }));
}

void HeroCraftingScreenController::Craft() {
  if (!HasAll()) return;  // a hero can leave while the player is asked
  QxInventory_CraftHeroRequest request;
  request.recipeID = recipe_->recipeID;
  for (const Hero& hero : chosenHeroes_) request.heroIDs.push_back(hero->uniqueID);
  isCrafting_ = true;
  ShowButtons();
  PlayEffect(fusionVFXAnimator_, "fusion_loop");
  SafeSetActive(targetHero_, false);
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this](ResponseResult result, QxInventory_CraftHeroResponse* response) {
                                     if (response && response->success) return OnCrafted();
                                     isCrafting_ = false;
                                     StopEffects(fusionVFXAnimator_);
                                     SafeSetActive(targetHero_, true);
                                     ShowButtons();
                                     TellFailure(result, response, "herocrafting_error_title");
                                   }));
}

void HeroCraftingScreenController::OnCrafted() {
  EventManager::Fire(HeroNews(HeroNews::Kind::Crafted, recipe_->GetOutputHero()));
  PlayEffect(fusionVFXAnimator_, "fusion_burst_sp");
  refreshHeroes();
  SafeSetActive(collectButton_, true);
  heroViewer_->SetHero(recipe_->GetOutputHero(), true, Bound(this, [this] { ShowNewHero(); }));
}

void HeroCraftingScreenController::ShowNewHero() {
  const Character& hero = *recipe_->GetOutputHero();
  SafeSetActive(heroInfoRoot_, true);
  SafeSetSpriteAsync(heroInfoFactorImage_, "shared-dynamic",
                     "icon" + std::string(convertToString(hero.Element, elementNames)));
  NullSafeSetText(heroInfoName_, hero.LocalizedName());
  if (heroInfoStars_) heroInfoStars_->SetStars(hero.NaturalStars, 1, StarRankWidgetColor::Normal);
}

}  // namespace corvane
