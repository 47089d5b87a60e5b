#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "engine/Routine.h"
#include "foundation/DateTime.h"

namespace corvane {

/// Knows the current festivals and those that can be announced.
class FestivalManager final : public FeatureManager {
 public:
  explicit FestivalManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Reads the table again. Called when a festival has started or ended.
  void ReloadFestivals();
  bool IsReloadDue() const;

  /// In the order of the table.
  const std::vector<std::string>& currentFestivalKeys() const { return currentFestivalKeys_; }
  /// Only the next one of each category.
  const std::vector<std::string>& nextFestivalKeys() const { return nextFestivalKeys_; }
  /// Returns the current and next festivals whose buttons are on this side of the main screens.
  std::vector<std::string> ButtonsOn(bool rightSide) const;

  /// Currencies that can be found now. If several current festivals have currencies, the last one in the table counts.
  const std::vector<std::string>& currentPersistentCurrency() const { return currentPersistentCurrency_; }

 private:
  engine::Routine ReloadWhenDue();

  engine::RoutineHandle reloading_;
  std::vector<std::string> currentFestivalKeys_, nextFestivalKeys_, currentPersistentCurrency_;
  std::map<std::string, std::string> festivalSidedness_;
  DateTime nextReload_;
};

/// Returns those of the given currencies that can be found now.
std::vector<std::string> FestivalCurrenciesAmong(std::span<const std::string> currencyKeys);

}  // namespace corvane
