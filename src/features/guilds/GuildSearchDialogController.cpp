#include "features/guilds/GuildSearchDialogController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void GuildSearchDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("searchInput", searchInput_);
  bind("searchButton", searchButton_);
  bind("statusText", statusText_);
  bind.List("scrollView", scrollView_).Cells<JoinGuildContentCell>(this);
}

void GuildSearchDialogController::OnCreated() {
  searchButton_->onClick.Add([this] { LoadSearchedGuildsBySearchKey(searchInput_->GetText()); });
  // Not at the end of editing, because a tap on "Join" also ends it and must not reload the list.
  searchInput_->onSubmit.Add([this](const std::string& text) { LoadSearchedGuildsBySearchKey(text); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    if (isOpen_ && LocalPlayer().Get<AccountGuild>().HasGuild()) Director().Close(*this);
  });
}

void GuildSearchDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  isOpen_ = true;
  LocalPlayer().Get<AccountGuild>().askedGuilds.clear();  // they may have refused meanwhile
  LoadSuggestedGuilds();
}

void GuildSearchDialogController::EndScreen() {
  isOpen_ = false;
  ScreenDialogController::EndScreen();
}

void GuildSearchDialogController::ShowStatus(const std::string& key) {
  SafeSetActive(statusText_, !key.empty());
  if (!key.empty()) NullSafeSetTextFromLoc(statusText_, key);
}

template <class Response>
auto GuildSearchDialogController::Answered(const std::string& kind) {
  return Bound(this, [this, kind, query = ++query_](ResponseResult, Response* response) {
    if (query != query_) return;
    std::optional<std::vector<QxGuild>> guilds;
    if (response && response->success) guilds = std::move(response->guilds);
    Take(kind, response != nullptr, std::move(guilds));
  });
}

void GuildSearchDialogController::LoadSearchedGuildsBySearchKey(const std::string& name) {
  SafeSetActive(scrollView_, false);
  ShowStatus(name.empty() ? "guild_suggest_waiting" : "guild_search_waiting");
  if (name.empty())
    return CommsManager::Instance().Request(QxGuild_SuggestGuildRequest(), {.shield = TapShieldType::None},
                                            Answered<QxGuild_SuggestGuildResponse>("suggest"));
  QxGuild_FindGuildRequest request;
  request.name = name;
  CommsManager::Instance().Request(std::move(request), {}, Answered<QxGuild_FindGuildResponse>("search"));
}

void GuildSearchDialogController::Take(const std::string& kind, bool answered,
                                       std::optional<std::vector<QxGuild>> guilds) {
  const bool failed = !guilds;
  const bool found = guilds && !guilds->empty();
  SafeSetActive(scrollView_, found);
  ShowItems(*scrollView_, std::move(guilds).value_or(std::vector<QxGuild>()));
  ShowStatus(found || failed ? "" : "guild_" + kind + "_no_guilds");
  if (!failed) return;
  Logger::Log(std::string(answered ? "failed guild " : "failed timeout guild ") + kind + " request");
  const std::string key = "guild_" + kind + (answered ? "_failure" : "_failure_timeout");
  TellPlayer(key + "_title", key + "_message");
}

}  // namespace corvane
