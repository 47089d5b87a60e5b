#include "features/guilds/GuildMembersScrollViewController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/arena/FriendlyDuels.h"
#include "foundation/TimeTools.h"
#include "gamedata/GuildLookups.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void ShowLastSession(const engine::Ref<engine::Text>& label, const QxAccount_PlayerSummary& summary,
                     const std::string& text) {
  const bool hasPlayed = summary.lastSessionStartDate != DateTime();
  SafeSetActive(label, hasPlayed);
  if (hasPlayed)
    NullSafeSetTextFromLoc(
        label, text, {TimeTools::GetPrettyStringForTime(ClientTime::CurrentTime() - summary.lastSessionStartDate)});
}

void GuildMembersContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfoPanel", playerInfoPanel_);
  bind("gradeText", gradeText_);
  bind("lastSessionText", lastSessionText_, engine::Need::Optional);
  bind("fightButton", fightButton_, engine::Need::Optional);
}

void GuildMembersContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  if (fightButton_) fightButton_->onClick.Add([this] { FriendlyDuels::BeginDuel(playerInfoPanel_->GetAccountID()); });
}

void GuildMembersContentCell::SetPlayerInfo(const QxAccount_PlayerSummary& summary, const std::string& grade) {
  playerInfoPanel_->setPlayer(&summary);
  SafeSetActive(fightButton_, summary.playerID != LocalPlayer().KesplayerGukey().ToString());
  const std::string key = GuildMemberGradeStringIDByGrade(grade);
  SafeSetActive(gradeText_, !key.empty());
  if (!key.empty()) NullSafeSetTextFromLoc(gradeText_, key);
  ShowLastSession(lastSessionText_, summary, "guild_members_last_session_start_time_ago");
}

void GuildMembersScrollViewController::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<GuildMembersContentCell>(this);
}

void GuildMembersScrollViewController::SetMembers(const std::vector<QxGuildMembership>& members) {
  std::vector<std::string> ids;
  for (const QxGuildMembership& member : members) ids.push_back(member.playerID);
  const auto show = [this, members](bool success, const std::vector<const QxAccount_PlayerSummary*>& summaries) {
    scrollView_->SetIsLoading(false);
    if (!success || summaries.empty()) return;
    std::vector<GuildMember> known;
    for (const QxAccount_PlayerSummary* summary : summaries) {
      if (!summary) continue;
      const auto member = std::ranges::find(members, summary->playerID, &QxGuildMembership::playerID);
      if (member != members.end()) known.push_back({*summary, member->grade});
    }
    RefreshItems(*scrollView_, std::move(known));
  };
  scrollView_->SetIsLoading(Items().empty());
  GlobalDataCache::getPlayerData(ids, Bound(this, show), TapShieldType::None, true);
}

}  // namespace corvane
