#include "features/guilds/GuildRequestsScrollViewController.h"

#include <algorithm>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "features/guilds/GuildActions.h"
#include "foundation/Logger.h"
#include "protocol/guild.h"
#include "ui/heroes/PlayerInfoPanel.h"

namespace corvane {

void GuildRequestContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfoPanel", playerInfoPanel_);
  bind("acceptButton", acceptButton_);
  bind("rejectButton", rejectButton_);
}

void GuildRequestContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  acceptButton_->onClick.Add([this] { GuildActions::AnswerRequest(summary_, true); });
  rejectButton_->onClick.Add([this] { GuildActions::AnswerRequest(summary_, false); });
}

void GuildRequestContentCell::SetPlayerInfo(const QxAccount_PlayerSummary& summary) {
  summary_ = summary;
  playerInfoPanel_->setPlayer(&summary);
  const bool mayAnswer = LocalPlayer().Get<AccountGuild>().HasGuildOfficerPriviledges();
  for (const auto& button : {acceptButton_, rejectButton_}) button->SetInteractable(mayAnswer);
}

void GuildRequestsScrollViewController::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<GuildRequestContentCell>(this);
}

void GuildRequestsScrollViewController::OnCreated() {
  Listen<RemoveGuildRequestsEvent>([this](const RemoveGuildRequestsEvent& event) {
    auto left = Items();
    std::erase_if(
        left, [&](const auto& summary) { return std::ranges::count(event.playerIDsAccepted, summary.playerID) > 0; });
    RefreshItems(*scrollView_, std::move(left));
  });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    if (ActiveAndEnabled()) Refresh();
  });
}

void GuildRequestsScrollViewController::Refresh() {
  const auto show = [this](bool success, const std::vector<const QxAccount_PlayerSummary*>& summaries) {
    scrollView_->SetIsLoading(false);
    if (!success) return;
    std::vector<QxAccount_PlayerSummary> known;
    for (const QxAccount_PlayerSummary* summary : summaries)
      if (summary) known.push_back(*summary);
    RefreshItems(*scrollView_, std::move(known));
  };
  const auto take = [this, show](bool success, const std::vector<QxGuildRequest>* requests) {
    if (!success) {
      scrollView_->SetIsLoading(false);
      return Logger::Log("GuildRequestsScrollViewController get guild requests failure");
    }
    std::vector<std::string> players;
    for (const QxGuildRequest& request : *requests) players.push_back(request.playerID);
    GlobalDataCache::getPlayerData(players, Bound(this, show), TapShieldType::None);
  };
  scrollView_->SetIsLoading(Items().empty());
  LocalPlayer().Get<AccountGuild>().GetGuildRequests(Bound(this, take), TapShieldType::Show);
}

std::int32_t GuildRequestsCountControl::GetCount() {
  const AccountGuild& own = LocalPlayer().Get<AccountGuild>();
  return own.HasGuildOfficerPriviledges() ? own.GetNumGuildRequests() : 0;
}

}  // namespace corvane
