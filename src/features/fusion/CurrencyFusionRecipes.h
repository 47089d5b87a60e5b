#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace corvane {

class GameData;

/// Converts an amount of one currency into another one, for a price.
struct CurrencyFusionRecipe {
  enum class Kind : std::int32_t { None, Fission, Fusion };

  std::string id;
  std::string sourceCurrency, destinationCurrency, costCurrency;
  std::int32_t sourceCount = 0, destinationCount = 0;
  float baseCost = 0;
  Kind kind = Kind::None;  ///< fission gives more pieces than it takes, fusion fewer
  std::string questGate;   ///< quest that unlocks the recipe

  std::int32_t Cost() const;  ///< includes the player's discounts
  bool IsOpen() const;
};

/// Use `FromGameData<CurrencyFusionRecipes>()->all`. In the order of the table.
struct CurrencyFusionRecipes {
  explicit CurrencyFusionRecipes(const GameData& data);
  std::vector<CurrencyFusionRecipe> all;

  std::vector<std::string> SourceCurrencies() const;
  /// Returns null if there is none. If there are several, returns the last one.
  const CurrencyFusionRecipe* Find(const std::string& sourceCurrency, CurrencyFusionRecipe::Kind kind) const;
  /// Returns true if all recipes for this currency are unlocked.
  bool IsOpen(const std::string& sourceCurrency) const;
};

}  // namespace corvane
