#include "features/crafting/HeroCraftingRecipeScreenController.h"

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "gamedata/FromGameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/quest.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

constexpr const char* limited = "Limited";

const char* TabOf(const HeroCraftingRecipe& recipe) {
  const Character& hero = *recipe.GetOutputHero();
  if (recipe.IsLimited()) return limited;
  return hero.IsMortalHero() ? "Mortal" : hero.Element == ElementType::Shadow ? "Shadow" : "Ethereal";
}

}  // namespace

void HeroCraftingRecipeScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<HeroCraftingRecipeContentCell>(this);
  bind("limitedTimeRemaining", limitedTimeRemaining_, engine::Need::Optional);
  bind("heroTypeTabGroup", heroTypeTabGroup_);
  ExpectTabs(heroTypeTabGroup_, {"Mortal", "Shadow", "Ethereal", limited});
}

void HeroCraftingRecipeScreenController::OnCreated() {
  SafeSetActive(limitedTimeRemaining_, false);
  heroTypeTabGroup_->onSelected.Add([this](const TabButton&) { ShowTab(); });
  // Limited recipes can begin and end with the day.
  Keep(CommsManager::Instance().AddServerMessageListener<QxQuest_DailyQuestResetMessage>(
      [this](const auto&) { Run(RequestCraftedAmounts()); }));
}

void HeroCraftingRecipeScreenController::ScreenDidAppear() {
  ScreenController::ScreenDidAppear();
  LocalPlayer().forceReserveBarracksLoaded(Bound(this, [this] { Run(RequestCraftedAmounts()); }));
}

engine::Routine HeroCraftingRecipeScreenController::RequestCraftedAmounts() {
  const auto reply = co_await AskAcrossReconnects(QxHero_GetCraftedHeroAmountsRequest());
  recipes_.clear();
  CraftedAmounts crafted;
  if (reply && reply->success) {
    for (const auto& its : reply->craftedHeroes) crafted[its.recipeID] = its.amount;
    BuildRecipes(crafted);
  } else {
    TellFailure(reply.result, reply.response.get());
  }
  ShowTab();
}

void HeroCraftingRecipeScreenController::BuildRecipes(const CraftedAmounts& crafted) {
  const DateTime now = ClientTime::CurrentTime();
  DateTime closestEnd{DateTime::MaxTicks};
  for (const HeroCraftingRecipePtr& recipe : FromGameData<HeroCraftingRecipes>()->All()) {
    const auto found = crafted.find(recipe->recipeID);
    const std::int32_t amount = found == crafted.end() ? 0 : found->second;
    if (!recipe->canCraftMore(amount) || !recipe->IsAvailableNow()) continue;
    auto& tab = recipes_[TabOf(*recipe)];
    if (recipe->IsLimited()) {  // keep only those that end first
      const DateTime end = GetCurrentTimespanEnd(now, recipe->limitedTimespanID);
      if (end > closestEnd) continue;
      if (end < closestEnd) tab.clear();
      closestEnd = end;
    }
    tab.push_back({recipe, amount});
  }
  Object().GetOrAdd<UpdatingTimerText>().Init(
      limitedTimeRemaining_, closestEnd, "heroCrafting_limited_time_left", [this] { Run(RequestCraftedAmounts()); }, 1,
      [](TimeSpan left) { return TimeTools::GetPrettyLongStringForSeconds(left.TotalSeconds()); });
  for (const auto& tab : heroTypeTabGroup_->tabButtonList) {
    if (tab->tabData != limited) continue;
    tab->Object().SetActive(!recipes_[limited].empty());
    if (recipes_[limited].empty() && tab == heroTypeTabGroup_->CurrentlySelectedTabButton())
      heroTypeTabGroup_->setSelectedByData("Mortal");
  }
}

void HeroCraftingRecipeScreenController::ShowTab() {
  const TabButton* tab = heroTypeTabGroup_->CurrentlySelectedTabButton();
  const std::string type = tab ? tab->tabData : "Mortal";
  SafeSetActive(limitedTimeRemaining_, type == limited && !recipes_[limited].empty());
  ShowItems(*scrollView_, recipes_[type]);
}

}  // namespace corvane
