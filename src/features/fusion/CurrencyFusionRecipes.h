#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace corvane {

class GameData;

/// Turns an amount of one currency into another one, for a price.
struct CurrencyFusionRecipe {
  enum class Kind : std::int32_t { None, Fission, Fusion };

  std::string id;
  std::string sourceCurrency, destinationCurrency, costCurrency;
  std::int32_t sourceCount = 0, destinationCount = 0;
  float baseCost = 0;
  Kind kind = Kind::None;  ///< fission gives more pieces than it takes
  std::string questGate;   ///< which must be done first

  std::int32_t Cost() const;  ///< for this player
  bool IsOpen() const;
};

/// `FromGameData<CurrencyFusionRecipes>()->all`, in the order of the table.
struct CurrencyFusionRecipes {
  explicit CurrencyFusionRecipes(const GameData& data);
  std::vector<CurrencyFusionRecipe> all;

  std::vector<std::string> SourceCurrencies() const;
  /// Null when there is none; of several the last one counts.
  const CurrencyFusionRecipe* Find(const std::string& sourceCurrency, CurrencyFusionRecipe::Kind kind) const;
  /// All that can be made of the currency waits for the last of its quests.
  bool IsOpen(const std::string& sourceCurrency) const;
};

}  // namespace corvane
