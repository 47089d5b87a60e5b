#include "features/guilds/GuildMembersManageScrollViewController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildBoards.h"
#include "features/guilds/GuildMembersScrollViewController.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GuildLookups.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::string_view Owner = convertToString(QxGuild_Grade::owner);

/// Tells the player if the server made only some of the changes. `made` is the answer's list of those.
template <class Reply, class List>
void TellRefusal(const Reply& reply, List made, std::size_t asked) {
  if (!reply || !reply->success)
    TellFailure(reply.result, reply.response.get());
  else if (std::invoke(made, *reply.response).size() < asked)
    TellPlayer("refusal_title", "guild_members_manage_refused");
}

}  // namespace

std::string MemberEdits::GradeOf(const ManagedMember& member) const {
  if (newOwner == member.summary.playerID) return std::string(Owner);
  const auto picked = grades.find(member.summary.playerID);
  return picked == grades.end() ? member.grade : picked->second;
}

void GuildMembersManageContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerInfoPanel", playerInfoPanel_);
  bind("gradeText", gradeText_);
  bind("guildXPText", guildXPText_);
  bind("lastSessionText", lastSessionText_, engine::Need::Optional);
  bind("deleteButton", deleteButton_);
  bind("undoButton", undoButton_);
  bind("membershipPanel", membershipPanel_);
  ExpectTabs(membershipPanel_, {"pledge", "member", "officer", "owner"});
}

void GuildMembersManageContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  deleteButton_->onClick.Add([this] { onRemovalPicked(true); });
  undoButton_->onClick.Add([this] { onRemovalPicked(false); });
  membershipPanel_->onSelected.Add([this](TabButton& tab) {
    if (!isShowing_) onGradePicked(tab.tabData);
  });
}

void GuildMembersManageContentCell::SetPlayerInfo(const ManagedMember& member, const MemberEdits& edits) {
  const std::string& id = member.summary.playerID;
  playerInfoPanel_->setPlayer(&member.summary);
  NullSafeSetTextFromLoc(guildXPText_, "guild_members_manage_guild_xp", {member.guildXP});
  ShowLastSession(lastSessionText_, member.summary, "guild_members_manage_last_session_start_time_ago");

  const bool leads = member.grade == Owner;
  SafeSetActive(gradeText_, leads);
  NullSafeSetTextFromLoc(gradeText_, GuildMemberGradeStringIDByGrade(member.grade));
  SafeSetActive(membershipPanel_, !leads);
  const bool canRemove = !leads && edits.newOwner != id, isRemoved = edits.removals.contains(id);
  SafeSetActive(deleteButton_, canRemove && !isRemoved);
  SafeSetActive(undoButton_, canRemove && isRemoved);

  isShowing_ = true;
  membershipPanel_->setSelectedByData(edits.GradeOf(member));
  isShowing_ = false;
  const bool canHandOver = LocalPlayer().Get<AccountGuild>().guildGrade() == Owner;
  for (const auto& tab : membershipPanel_->tabButtonList)
    if (tab->tabData == Owner) tab->Object().SetActive(canHandOver);
}

void GuildMembersManageScrollViewController::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<GuildMembersManageContentCell>(this);
  bind("saveButton", saveButton_);
  bind("cancelButton", cancelButton_);
}

void GuildMembersManageScrollViewController::OnCreated() {
  saveButton_->onClick.Add([this] { OnSave(); });
  cancelButton_->onClick.Add([this] { onDone(false); });
  Listen<PlayerGuildInformationChanged>([this](const auto&) {
    if (ActiveAndEnabled()) Load();
  });
}

void GuildMembersManageScrollViewController::Open() {
  edits_ = {};
  scrollView_->ReconfigureAllCells();
  Load();
}

void GuildMembersManageScrollViewController::Load() {
  const auto load = [this](std::vector<QxLeaderboardRank> ranks) {
    const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
    if (!guild) return;
    std::vector<std::string> ids;
    for (const QxGuildMembership& member : guild->members) ids.push_back(member.playerID);
    const auto show = [this, ranks = std::move(ranks)](bool success, const auto& summaries) {
      scrollView_->SetIsLoading(false);
      if (success) ShowMembers(summaries, ranks);
    };
    GlobalDataCache::getPlayerData(ids, Bound(this, show), TapShieldType::None);
  };
  scrollView_->SetIsLoading(Items().empty());
  LoadGuildBoard("guild-leaderboard-xp", TapShieldType::None, Bound(this, load));
}

void GuildMembersManageScrollViewController::ShowMembers(const std::vector<const QxAccount_PlayerSummary*>& summaries,
                                                         const std::vector<QxLeaderboardRank>& ranks) {
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  std::vector<ManagedMember> members;
  for (const QxAccount_PlayerSummary* summary : summaries) {
    const auto* member = summary && guild ? guild->FindMember(summary->playerID) : nullptr;
    if (!member) continue;
    const auto rank = std::ranges::find(ranks, member->playerID, &QxLeaderboardRank::entityID);
    members.push_back({*summary, member->grade, rank == ranks.end() ? 0 : rank->score});
  }
  RefreshItems(*scrollView_, std::move(members));
}

void GuildMembersManageScrollViewController::Show(GuildMembersManageContentCell& cell, const ManagedMember& member) {
  cell.SetPlayerInfo(member, edits_);
  cell.onGradePicked = [this, member](const std::string& grade) { PickGrade(member, grade); };
  cell.onRemovalPicked = [this, id = member.summary.playerID](bool remove) {
    if (remove)
      edits_.removals.insert(id);
    else
      edits_.removals.erase(id);
    scrollView_->ReconfigureAllCells();
  };
}

void GuildMembersManageScrollViewController::PickGrade(const ManagedMember& member, const std::string& grade) {
  const std::string& id = member.summary.playerID;
  if (grade == edits_.GradeOf(member)) return;
  if (grade == Owner) return PickOwner(member);
  if (edits_.newOwner == id) edits_.newOwner.clear();
  edits_.grades[id] = grade;
  if (grade == member.grade) edits_.grades.erase(id);
  scrollView_->ReconfigureAllCells();
}

void GuildMembersManageScrollViewController::PickOwner(const ManagedMember& member) {
  const auto pick = [this, id = member.summary.playerID] {
    edits_.newOwner = id;
    edits_.grades.erase(id);
    edits_.removals.erase(id);
    scrollView_->ReconfigureAllCells();
  };
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "guild_members_manage_change_owner_title",
       .message = Localized("guild_members_manage_change_owner_message", {AsTyped(member.summary.accountName)}),
       .onConfirmed = Bound(this, pick),
       .onCancelled = Bound(this, [this] { scrollView_->ReconfigureAllCells(); }),
       .showsCancelButton = true});
}

void GuildMembersManageScrollViewController::OnSave() {
  const auto next = std::ranges::find(Items(), edits_.newOwner, [](const auto& item) { return item.summary.playerID; });
  if (next == Items().end()) return void(Run(DoSave()));
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "guild_members_manage_save_change_owner_title",
       .message = Localized("guild_members_manage_save_change_owner_message", {AsTyped(next->summary.accountName)}),
       .onConfirmed = Bound(this, [this] { Run(DoSave()); }),
       .showsCancelButton = true});
}

engine::Routine GuildMembersManageScrollViewController::DoSave() {
  CommsManager& comms = CommsManager::Instance();
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (!guild) co_return;
  const auto hasLeft = [guild](const std::string& id) { return !guild->FindMember(id); };
  const auto* next = guild->FindMember(edits_.newOwner);
  if (!next || next->grade == Owner) edits_.newOwner.clear();
  std::erase_if(edits_.removals, hasLeft);
  std::erase_if(edits_.grades, [&](const auto& change) { return hasLeft(change.first); });
  if (!edits_.grades.empty()) {
    QxGuild_ManageGuildMembersGradeRequest regrade;
    for (const auto& [id, grade] : std::exchange(edits_.grades, {})) {
      QxGuildGradeChange& change = regrade.changes.emplace_back();
      change.playerID = id;
      change.grade = grade;
    }
    const std::size_t asked = regrade.changes.size();
    const auto reply = co_await comms.Request(std::move(regrade));
    TellRefusal(reply, &QxGuild_ManageGuildMembersGradeResponse::changesAllowed, asked);
    if (!reply) co_return onDone(true);
  }
  if (!edits_.removals.empty()) {
    QxGuild_RemoveGuildMembersRequest remove;
    remove.playerIDs.assign(edits_.removals.begin(), edits_.removals.end());
    edits_.removals.clear();
    const std::size_t asked = remove.playerIDs.size();
    const auto reply = co_await comms.Request(std::move(remove));
    TellRefusal(reply, &QxGuild_RemoveGuildMembersResponse::playerIDsRemoved, asked);
    if (!reply) co_return onDone(true);
  }
  // Last, because only the leader can appoint and remove officers.
  guild = LocalPlayer().Get<AccountGuild>().guildData();
  if (guild && !edits_.newOwner.empty()) {
    QxGuild_UpdateGuildRequest handOver = guild->Settings();
    handOver.owner = edits_.newOwner;
    const auto reply = co_await comms.Request(std::move(handOver));
    if (!reply || !reply->success) {
      Logger::Log("change owner failure");
      LocalPlayer().Get<AccountGuild>().reloadGuildInformation();  // it may have worked although the answer was lost
      co_return TellFailure(reply.result, reply.response.get());
    }
    LocalPlayer().Get<AccountGuild>().OnGuildOwnerChanged(std::exchange(edits_.newOwner, {}));
  }
  onDone(true);
}

}  // namespace corvane
