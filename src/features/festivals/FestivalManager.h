#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"

namespace corvane {

/// Which festivals run, and which may already be announced.
class FestivalManager final : public FeatureManager {
 public:
  explicit FestivalManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override { ReloadFestivals(); }

  /// Looks at the table again; needed when one has begun or ended.
  void ReloadFestivals();
  bool IsReloadDue() const;

  /// In the order of the table.
  const std::vector<std::string>& currentFestivalKeys() const { return currentFestivalKeys_; }
  /// The first to come of each category.
  const std::vector<std::string>& nextFestivalKeys() const { return nextFestivalKeys_; }
  /// Those and these, as far as their buttons stand on that side of the main screens.
  std::vector<std::string> ButtonsOn(bool rightSide) const;

  /// What can be found now, because its festival runs. Of several with currencies the last one in the table counts.
  const std::vector<std::string>& currentPersistentCurrency() const { return currentPersistentCurrency_; }

 private:
  std::vector<std::string> currentFestivalKeys_, nextFestivalKeys_, currentPersistentCurrency_;
  std::map<std::string, std::string> festivalSidedness_;
  DateTime nextReload_;
};

/// Which of these currencies can be found now.
std::vector<std::string> FestivalCurrenciesAmong(std::span<const std::string> currencyKeys);

}  // namespace corvane
