#include "account/ClientAccountData.h"
#include "features/guildwar/DefenseEvents.h"
#include "features/guildwar/WarManager.h"
#include "ui/currency/CurrencyHudController.h"

namespace corvane {

void RegisterGuildWar() {
  FeatureManager::Add<DefenseEvents>();
  FeatureManager::Add<GuildWarManager>();
  CurrencyHudController::ShowOnlyWhile("GuildWar", [] { return LocalPlayer().Get<GuildWarManager>().IsWarActive(); });
}

}  // namespace corvane
