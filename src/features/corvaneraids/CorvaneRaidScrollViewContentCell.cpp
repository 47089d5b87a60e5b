#include "features/corvaneraids/CorvaneRaidScrollViewContentCell.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LeaderboardDataSource.h"
#include "account/PlayerGuild.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/CorvaneRaidBossSelectResultsController.h"
#include "features/corvaneraids/RaidRules.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "protocol/leaderboard.h"
#include "session/GameLaunchData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/screens/UIDimmer.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

constexpr int TOP_CORVANES_TO_SHOW = 3;
constexpr const char* LAST_BOSS_SEEN_KEY = "LAST_BOSS_SEEN";

}  // namespace

void CorvaneRaidScrollViewContentCell::Bind(engine::Binding& bind) {
  using engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("floor", floor_);
  bind("health", health_, Need::Optional);
  bind("bossName", bossName_);
  bind("previousWinners", previousWinners_);
  bind("btnRaidText", btnRaidText_, Need::Optional);
  bind("healthBar", healthBar_, Need::Optional);
  bind("bossPortrait", bossPortrait_);
  bind("iconLocked", iconLocked_, Need::Optional);
  bind("iconDefeated", iconDefeated_, Need::Optional);
  bind("iconActive", iconActive_, Need::Optional);
  bind("waitingSpinner", waitingSpinner_, Need::Optional);
  bind("hpRoot", hpRoot_, Need::Optional);
  bind("btnRaid", btnRaid_);
  bind("btnResult", btnResult_);
  bind("btnReward", btnReward_);
}

void CorvaneRaidScrollViewContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  btnRaid_->onClick.Add([this] { OnRaidClick(); });
  btnResult_->onClick.Add([this] { ShowResults("corvaneLeaderboard"); });
  btnReward_->onClick.Add([this] { ShowResults("globalLeaderboard"); });
}

void CorvaneRaidScrollViewContentCell::Init(int index, int indexOffset, const QxCorvaneRaid_RaidBoss& rboss,
                                            const std::string& bossName, std::function<void()> onRaidClick) {
  const bool isUpdate = rboss_.raidId == rboss.raidId && indexOffset_ == indexOffset;  // after an attack
  rboss_ = rboss;
  indexOffset_ = indexOffset;
  onRaidClick_ = std::move(onRaidClick);
  NullSafeSetTextFromLoc(floor_, "coop_dungeon_floor_x", {index + 1});
  NullSafeSetText(bossName_, bossName);
  NullSafeSetTextFromLoc(health_, "corvane_raid_boss_health", {GetPlayerFacingHPForBoss(rboss)});
  if (healthBar_) healthBar_->SetValue(HealthFraction(rboss));
  SetPortrait(bossPortrait_, rboss.raidId, indexOffset == 0 ? engine::Color() : engine::Color{128, 128, 128});
  btnRaid_->Object().GetOrAdd<UpdatingTimerText>().StopCountdown();
  NullSafeSetTextFromLoc(btnRaidText_, "corvane_raid_bossSelect_raid");
  SetLocked(indexOffset > 0);
  SafeSetActive(iconDefeated_, indexOffset < 0);
  SafeSetActive(iconActive_, indexOffset == 0);
  using enum UIDimmer::DimmerState;
  if (auto* dimmer = Object().Get<UIDimmer>()) dimmer->dimmerState = indexOffset == 0 ? FullBright : Dimmed;
  if (!isUpdate) SetIsLoading(true);
  GetLeaderboardForIDBoss(LeaderboardSubtype::GLOBAL_BOSS_CORVANE_TIME_ELAPSED, rboss)
      .loadTopRanksWithCallback(Bound(this,
                                      [this, raidID = rboss.raidId](const LeaderboardDataSource& board, bool) {
                                        if (raidID == rboss_.raidId) SetPreviousWinners(board);
                                      }),
                                !isUpdate);
}

void CorvaneRaidScrollViewContentCell::SetIsLoading(bool isLoading) {
  SafeSetActive(btnRaid_, indexOffset_ == 0);
  SafeSetActive(btnResult_, indexOffset_ < 0 && !isLoading);
  SafeSetActive(btnReward_, indexOffset_ > 0 && !isLoading);
  SafeSetActive(hpRoot_, indexOffset_ == 0 && !isLoading);
  SafeSetActive(previousWinners_, !isLoading);
  SafeSetActive(waitingSpinner_, isLoading);
}

void CorvaneRaidScrollViewContentCell::SetLocked(bool locked) {
  btnRaid_->SetInteractable(!locked);
  SafeSetActive(iconLocked_, locked);
}

void CorvaneRaidScrollViewContentCell::SetPreviousWinners(const LeaderboardDataSource& board) {
  std::string winners;
  int lines = 0;
  for (const QxLeaderboardRank& rank : board.top100ranks()) {
    const QxGuild_Summary* guild = GlobalDataCache::getGuildData(rank.entityID);
    if (!guild) continue;
    winners += Localized("corvane_raid_previous_winners_guild",
                         {AsTyped(guild->name), TimeTools::GetPrettyStringForSeconds(rank.score)}) +
               '\n';
    if (++lines == TOP_CORVANES_TO_SHOW) break;
  }
  for (; lines < TOP_CORVANES_TO_SHOW; ++lines) winners += Localized("corvane_raid_blank_guild") + '\n';
  winners.pop_back();
  NullSafeSetText(previousWinners_, winners);
  SetIsLoading(false);
}

// --- lock after the previous boss ---

void CorvaneRaidScrollViewContentCell::CheckLockout(const QxCorvaneRaid_RaidBoss& prevBoss) {
  SetLocked(true);
  GetLeaderboardForIDBoss(LeaderboardSubtype::GLOBAL_BOSS_CORVANE_END, prevBoss)
      .loadRanksWithCallback(Bound(this,
                                   [this, raidID = rboss_.raidId](const LeaderboardDataSource& board, bool) {
                                     if (raidID == rboss_.raidId && board.entityScore > 0)
                                       ShowLockout(board.entityScore);
                                   }),
                             true);
}

void CorvaneRaidScrollViewContentCell::ShowLockout(std::int32_t secondsWhenFell) {
  const DateTime opens =
      TimeTools::FromDouble(secondsWhenFell) +
      TimeSpan::FromMinutes(GameData::Current().gameDefs.GetOr("corvane_raid_boss_lockout_minutes", 60));
  if (ClientTime::CurrentTime() > opens) {
    SetLocked(false);
    return NullSafeSetTextFromLoc(btnRaidText_, "corvane_raid_bossSelect_raid_start");
  }
  btnRaid_->Object().GetOrAdd<UpdatingTimerText>().SetCustom(btnRaidText_, opens,
                                                             {.locKey = "corvane_raid_boss_lockout_time",
                                                              .locKeyAtZero = "corvane_raid_bossSelect_raid",
                                                              .onDoneCallback = [this] { SetLocked(false); },
                                                              .prettyStringify = true});
}

// --- actions ---

void CorvaneRaidScrollViewContentCell::ShowResults(const char* tab) const {
  ScreenDirector::Director().PushScreenWithKey(
      "CorvaneRaidBossResults",
      [boss = rboss_, tab](CorvaneRaidBossSelectResultsController& results) { results.Init(boss, tab); });
}

void CorvaneRaidScrollViewContentCell::OnRaidClick() {
  if (EqualsIgnoringCase(engine::Preferences::GetString(LAST_BOSS_SEEN_KEY), rboss_.raidId))
    return OnRaidClickContinued();
  engine::Preferences::SetString(LAST_BOSS_SEEN_KEY, rboss_.raidId);
  const PlayerGuild* guild = LocalPlayer().Get<AccountGuild>().guildData();
  const std::int32_t members = guild ? static_cast<std::int32_t>(guild->members.size()) : 0;
  if (members > Session::Current().LaunchData().CorvaneRaidMemberMessageThreshold) return OnRaidClickContinued();
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "corvane_raid_message_title",
                                                   .message = "corvane_raid_message_body",
                                                   .onConfirmed = Bound(this, [this] { OnRaidClickContinued(); })});
}

void CorvaneRaidScrollViewContentCell::OnRaidClickContinued() {
  if (rboss_.hp != rboss_.maxHp) return onRaidClick_();
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "corvane_raid_start_raid_title",
                                                   .message = "corvane_raid_start_raid_msg",
                                                   .onConfirmed = Bound(this, [this] { onRaidClick_(); }),
                                                   .showsCancelButton = true});
}

}  // namespace corvane
