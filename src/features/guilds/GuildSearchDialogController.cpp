#include "features/guilds/GuildSearchDialogController.h"

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "foundation/Logger.h"
#include "gamedata/GuildLookups.h"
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
  if (GetGuildsLocked(LocalPlayer().AccountLevel()))
    Run(Leave());
  else
    LoadSuggestedGuilds();
}

engine::Routine GuildSearchDialogController::Leave() {
  co_await engine::NextFrame();  // dialogs cannot close while they appear
  Director().Close(*this);
  TellPlayer("worldmap_area_locked", GetGuildsLockedText("outpost_join_guild_button_locked"));
}

void GuildSearchDialogController::EndScreen() {
  isOpen_ = false;
  ScreenDialogController::EndScreen();
}

void GuildSearchDialogController::ShowStatus(const std::string& key) {
  SafeSetActive(statusText_, !key.empty());
  if (!key.empty()) NullSafeSetTextFromLoc(statusText_, key);
}

template <class Request>
engine::Routine GuildSearchDialogController::Load(Request request, std::string kind, TapShieldType shield) {
  const int query = ++query_;
  const auto reply = co_await AskAcrossReconnects(std::move(request), {.shield = shield});
  if (query != query_) co_return;
  std::optional<std::vector<QxGuild>> guilds;
  if (reply && reply->success) guilds = std::move(reply->guilds);
  Take(kind, reply.response != nullptr, std::move(guilds));
}

void GuildSearchDialogController::LoadSearchedGuildsBySearchKey(const std::string& name) {
  SafeSetActive(scrollView_, false);
  ShowStatus(name.empty() ? "guild_suggest_waiting" : "guild_search_waiting");
  if (name.empty()) return void(engine::Run(Load(QxGuild_SuggestGuildRequest(), "suggest", TapShieldType::None), this));
  QxGuild_FindGuildRequest request;
  request.name = name;
  engine::Run(Load(std::move(request), "search", TapShieldType::Show), this);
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
