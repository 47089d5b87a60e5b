#include "features/fusion/CurrencyFusionRecipes.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "features/quests/QuestInstance.h"
#include "features/quests/QuestManager.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "protocol/account.h"

namespace corvane {

std::int32_t CurrencyFusionRecipe::Cost() const {
  return RoundToInt32(baseCost *
                      (1 - LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::EssenceFusionCostDecrease)));
}

bool CurrencyFusionRecipe::IsOpen() const {
  return questGate.empty() ||
         LocalPlayer().Get<QuestManager>().GetStateForQuest(questGate) == QuestInstanceState::Rewarded;
}

CurrencyFusionRecipes::CurrencyFusionRecipes(const GameData& data) {
  for (const Row row : data.essenceFusionData) {
    CurrencyFusionRecipe& recipe = all.emplace_back();
    recipe.id = row.Key();
    row.Read("source_currency_key", recipe.sourceCurrency);
    row.Read("source_currency_count", recipe.sourceCount);
    row.Read("destination_currency_key", recipe.destinationCurrency);
    row.Read("destination_currency_count", recipe.destinationCount);
    row.Read("cost_currency_key", recipe.costCurrency);
    row.Read("cost_currency_count", recipe.baseCost);
    row.Read("quest_gate", recipe.questGate);
    const std::string type = row.GetOr("action_type", "");
    const std::int32_t gain = type.empty() ? recipe.destinationCount - recipe.sourceCount : 0;
    if (type == "fission" || gain > 0) recipe.kind = CurrencyFusionRecipe::Kind::Fission;
    if (type == "fusion" || gain < 0) recipe.kind = CurrencyFusionRecipe::Kind::Fusion;
  }
}

std::vector<std::string> CurrencyFusionRecipes::SourceCurrencies() const {
  std::vector<std::string> currencies;
  for (const auto& recipe : all)
    if (std::ranges::count(currencies, recipe.sourceCurrency) == 0) currencies.push_back(recipe.sourceCurrency);
  return currencies;
}

const CurrencyFusionRecipe* CurrencyFusionRecipes::Find(const std::string& sourceCurrency,
                                                        CurrencyFusionRecipe::Kind kind) const {
  const CurrencyFusionRecipe* found = nullptr;
  for (const auto& recipe : all)
    if (recipe.sourceCurrency == sourceCurrency && recipe.kind == kind) found = &recipe;
  return found;
}

bool CurrencyFusionRecipes::IsOpen(const std::string& sourceCurrency) const {
  return std::ranges::all_of(
      all, [&](const auto& recipe) { return recipe.sourceCurrency != sourceCurrency || recipe.IsOpen(); });
}

}  // namespace corvane
