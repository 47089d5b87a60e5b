#include "features/guilds/PlainGuildDialogs.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildActions.h"
#include "features/rewards/RewardItemPanel.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void JoinGuildScreenDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("statusText", statusText_);
  bind.List("scrollView", scrollView_).Cells<JoinGuildContentCell>(this);
}

void JoinGuildScreenDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  SafeSetActive(statusText_, true);
  NullSafeSetTextFromLoc(statusText_, "guild_suggest_waiting");
  const auto take = [this](ResponseResult, QxGuild_SuggestGuildResponse* response) {
    const bool found = response && response->success && !response->guilds.empty();
    SafeSetActive(statusText_, !found);
    if (found)
      ShowItems(*scrollView_, std::move(response->guilds));
    else
      NullSafeSetTextFromLoc(statusText_, "guild_suggest_no_guilds");
  };
  CommsManager::Instance().Request(QxGuild_SuggestGuildRequest(), {.shield = TapShieldType::None}, Bound(this, take));
}

void GuildSettingsAndCreateScreenController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("TitleText", TitleText);
  bind("GuildNameInput", GuildNameInput);
  bind("SaveButton", SaveButton);
  bind("DisbandGuildButton", DisbandGuildButton);
}

void GuildSettingsAndCreateScreenController::OnCreated() {
  ScreenDialogController::OnCreated();
  GuildNameInput->SetLimit(30);
  GuildNameInput->onChanged.Add([this] { RefreshSaveButton(); });
  SaveButton->onClick.Add([this] {
    QxGuild_CreateGuildRequest request;
    request.name = GuildNameInput->GetText();
    GuildActions::Create(std::move(request));
  });
  DisbandGuildButton->onClick.Add([] { GuildActions::Disband(); });
}

void GuildSettingsAndCreateScreenController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  const bool hasGuild = LocalPlayer().Get<AccountGuild>().HasGuild();
  NullSafeSetTextFromLoc(TitleText, hasGuild ? "guild_settings" : "guild_create_title");
  SafeSetActive(GuildNameInput, !hasGuild);
  SafeSetActive(SaveButton, !hasGuild);
  SafeSetActive(DisbandGuildButton, hasGuild);
  RefreshSaveButton();
}

void GuildSettingsAndCreateScreenController::RefreshSaveButton() {
  SaveButton->SetInteractable(!GuildNameInput->GetText().empty());
}

void GuildContributeRewardDialogController::Bind(engine::Binding& bind) {
  BasicDialogController::Bind(bind);
  bind("reward1", reward1);
  bind("reward2", reward2);
}

}  // namespace corvane
