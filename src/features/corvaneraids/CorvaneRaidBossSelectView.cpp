#include "features/corvaneraids/CorvaneRaidBossSelectView.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/AssetData.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/CorvaneRaidBountySelect.h"
#include "features/corvaneraids/CorvaneRaidInfo.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/MissionLaunchCorvaneRaidScreenController.h"
#include "features/guilds/GuildMainScreenController.h"
#include "gamedata/Definitions.h"
#include "session/GameLaunchData.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CorvaneRaidBossSelectView::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("caption", nameOfEvent_, engine::Need::Optional);
  bind.List("scrollView", scrollView_).Cells<CorvaneRaidScrollViewContentCell>(this);
}

void CorvaneRaidBossSelectView::OnCreated() {
  Listen<PlayerGuildInformationChanged>([this](const auto&) { CloseWithoutGuild(*this); });
  Listen<CorvaneRaidManager::Updated>([this](const auto&) { OnStateUpdated(); });
}

void CorvaneRaidBossSelectView::BeginScreen() { NullSafeSetTextFromLoc(nameOfEvent_, "title_corvane_raid_001"); }

bool CorvaneRaidBossSelectView::IsClosed() {
  if (!Session::Current().LaunchData().DisableCorvaneRaidRegion) return false;
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "corvane_raid_closed_system_err_title", .message = "corvane_raid_closed_system_err_msg"});
  return true;
}

void CorvaneRaidBossSelectView::ScreenDidAppear() {
  if (Session::Current().LaunchData().DisableCorvaneRaidRegion)
    Run(Leave());
  else
    LoadBosses();
}

engine::Routine CorvaneRaidBossSelectView::Leave() {
  co_await engine::NextFrame();  // screens cannot close while they appear
  Director().Close(*this);
  IsClosed();
}

void CorvaneRaidBossSelectView::LoadBosses() {
  LocalPlayer().Get<CorvaneRaidManager>().GetRaidBosses(
      Bound(this, [this](const std::vector<QxCorvaneRaid_RaidBoss>* bosses) {
        if (bosses) ShowBosses(*bosses);
      }));
}

/// Other guild members can change the boss at any time.
void CorvaneRaidBossSelectView::OnStateUpdated() {
  const QxCorvaneRaid_RaidBoss& now = LocalPlayer().Get<CorvaneRaidManager>().CurrentBoss();
  if (!ActiveAndEnabled() || raidBosses_.empty() || now.raidId.empty()) return;
  const auto shown = raidBosses_.begin() + currentBossIndex_;
  if (shown == raidBosses_.end() || shown->raidId != now.raidId || now.hp < 1) return LoadBosses();
  *shown = now;
  scrollView_->RefreshCell(currentBossIndex_);
}

void CorvaneRaidBossSelectView::ShowBosses(const std::vector<QxCorvaneRaid_RaidBoss>& bosses) {
  raidBosses_ = bosses;
  const auto current = std::ranges::find_if(raidBosses_, [](const auto& boss) { return boss.hp >= 1; });
  currentBossIndex_ = static_cast<int>(current - raidBosses_.begin());
  std::vector<std::string> missions;
  for (const QxCorvaneRaid_RaidBoss& boss : raidBosses_)
    if (const std::string name = GetMissionXMLName(boss); !name.empty() && std::ranges::count(missions, name) == 0)
      missions.push_back(name);
  const auto show = [this](const auto&...) { scrollView_->RecreateAllCells(); };
  show();
  Definitions::LoadMissionXMLs(std::move(missions), Bound(this, show));  // the missions contain the names of the bosses
  if (!raidBosses_.empty())
    scrollView_->ScrollToIndex(std::min(currentBossIndex_, static_cast<int>(raidBosses_.size()) - 1));
}

void CorvaneRaidBossSelectView::ConfigureCellForIndex(CorvaneRaidScrollViewContentCell& cell, int index) {
  const QxCorvaneRaid_RaidBoss& boss = raidBosses_.at(static_cast<std::size_t>(index));
  const auto unit = GetCharacterForBoss(boss);
  cell.Init(index, index - currentBossIndex_, boss, unit ? unit->LocalizedName() : "",
            [this, boss] { ChooseBounty(boss); });
  if (index > 0 && index == currentBossIndex_) cell.CheckLockout(raidBosses_[static_cast<std::size_t>(index) - 1]);
}

void CorvaneRaidBossSelectView::ChooseBounty(const QxCorvaneRaid_RaidBoss& boss) {
  CorvaneRaidInfo info;
  info.boss = boss;
  info.bossC = GetCharacterForBoss(boss);
  info.smxml = Definitions::LoadString(GetMissionXMLName(boss)).Text();
  info.mxml = Definitions::Load<MissionXML>(GetMissionXMLName(boss));
  if (!info.mxml) return;  // still loading
  const auto attack = [info](const QxItem_RaidBountyItem& bounty) mutable {
    info.bounty = bounty;
    ScreenDirector::Director().PushScreenWithKey(
        "CorvaneRaidMissionLaunch",
        [info](MissionLaunchCorvaneRaidScreenController& launch) { launch.Initialize(info); });
  };
  Director().PushScreenWithKey("CorvaneRaidBounties", [info, attack](CorvaneRaidBountySelect& bounties) {
    bounties.Init(info.boss, info.bossC, attack);
  });
}

}  // namespace corvane
