#include "features/ascension/AscensionCompleteController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "features/ascension/AscensionPanel.h"
#include "features/ascension/StatAscensionPanel.h"
#include "features/festivals/EventActions.h"
#include "features/heroes/HeroInfoControl.h"
#include "features/heroes/HeroViewer.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

constexpr const char* contribute = "corvane|contribute";

}  // namespace

void AscensionCompleteController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("heroViewer", heroViewer_);
  bind("heroInfo", heroInfo_);
  bind("ascensionAbility", ascensionAbility_);
  bind("statAscensionPanel", statAscensionPanel_, Optional);
  bind("joinGuildButton", joinGuildButton_, Optional);
  bind("contributeGuildButton", contributeGuildButton_, Optional);
  bind("guildObject", guildObject_, Optional);
  bind("noGuildObject", noGuildObject_, Optional);
  bind("contributeGuildObject", contributeGuildObject_, Optional);
}

void AscensionCompleteController::OnCreated() {
  if (joinGuildButton_) joinGuildButton_->onClick.Add([] { Director().PushDialogWithKey("GuildSearch"); });
  if (contributeGuildButton_) contributeGuildButton_->onClick.Add([] { PerformAction(contribute); });
  SafeSetActive(joinGuildButton_, engine::Templates::Has("GuildSearch"));
  SafeSetActive(contributeGuildButton_, LeadsOn(contribute));
  if (statAscensionPanel_)
    statAscensionPanel_->SetStatAscensionResponseCallback([this](bool) { heroInfo_->RefreshDisplay(); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) { RefreshStatAscension(); });
}

void AscensionCompleteController::RefreshStatAscension() {
  const bool hasGuild = LocalPlayer().Get<AccountGuild>().HasGuild();
  const std::int32_t steps = AvailableStatAscensions();
  SafeSetActive(guildObject_, hasGuild && steps > 0);
  SafeSetActive(contributeGuildObject_, hasGuild && steps < 1);
  SafeSetActive(noGuildObject_, !hasGuild);
}

void AscensionCompleteController::SetHero(std::shared_ptr<Character> hero) {
  if (!hero) return;
  heroViewer_->SetHero(hero);
  heroInfo_->SetHero(hero);
  ascensionAbility_->SetAscendedHero(*hero);
  if (statAscensionPanel_) statAscensionPanel_->setCharacter(hero);
}

void ShowAscendedHero(std::shared_ptr<Character> hero) {
  ScreenDirector::Director().PushScreenWithKey(
      "HeroAscend", [hero = std::move(hero)](AscensionCompleteController& screen) { screen.SetHero(hero); });
}

}  // namespace corvane
