#include "features/guildwar/WarRegionController.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "features/festivals/EventDialog.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "foundation/LocalTime.h"
#include "foundation/Localized.h"
#include "gamedata/ServerTables.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

std::span<const QxGuildWarScheduleData> SchedulesOf(const FirstWar&) { return GuildWarSchedules(); }
std::span<const QxGuildWarScheduleData> SchedulesOf(const SecondWar&) { return GuildWar2Schedules(); }

void TellNextWar(std::span<const QxGuildWarScheduleData> schedules) {
  const DateTime now = ClientTime::CurrentTime();
  const QxGuildWarScheduleData* next = nullptr;
  DateTime start{DateTime::MaxTicks};
  for (const QxGuildWarScheduleData& schedule : schedules) {
    const DateTime its = ParseTimespanString(now, schedule.startTime);
    if (its <= now || its >= start) continue;
    next = &schedule;
    start = its;
  }
  if (!next) return TellPlayer("refusal_title", "guildwar_not_active_message");
  if (!EventDialog::SpawnFromData(next->scheduleID + "_setup", false))
    TellPlayer("guildwar_soon_title", Localized("guildwar_soon_message", {LocalTime(start)}));
}

/// Loads the board before the screen opens.
template <class War>
void Enter() {
  KeptBoard& board = WarBoard<War>::Kept();
  board.Load([&board, waiting = ScreenDirector::Director().RequestWaitingShield()]() mutable {
    waiting = {};
    if (board.Get())
      ScreenDirector::Director().PushScreenWithKey(War::screen);
    else
      TellPlayer("title_corvane_war", "guildwar_failed_to_load_war");
  });
}

}  // namespace

template <class War>
void WarRegionController<War>::CheckUnlockState(bool) {
  unlocked_ = true;
  SafeSetActive(shroud, false);
  if (currencyFullIndicator) currencyFullIndicator->SetUnlocked(true);
}

template <class War>
void WarRegionController<War>::OnStep() {
  const double now = engine::Driver::Current().UnscaledTime();
  if (now < nextCheck_) return;
  nextCheck_ = now + checkFrequency;
  const bool isActive = LocalPlayer().Get<typename War::Manager>().IsWarActive();
  SafeSetActive(riftOn, isActive);
  SafeSetActive(riftOff, !isActive);
}

template <class War>
void WarRegionController<War>::OnClick() {
  if (!LocalPlayer().Get<AccountGuild>().HasGuild())
    return BasicDialogPresenter::PresentDefaultBasicDialog(
        {.title = "guildwar_no_corvane_title", .message = "guildwar_no_corvane_msg", .onConfirmed = [] {
           ScreenDirector::Director().PushDialogWithKey("GuildSearch");
         }});
  LocalPlayer().Get<typename War::Manager>().LoadGuildWar(
      [](bool success, const std::string& failReason) {
        if (success) return Enter<War>();
        if (failReason == "guildwar_not_active_message") return TellNextWar(SchedulesOf(War()));
        TellPlayer("title_corvane_war", failReason.empty() ? "guildwar_unknownerror_message" : failReason);
      },
      TapShieldType::Show);
}

template class WarRegionController<FirstWar>;
template class WarRegionController<SecondWar>;

}  // namespace corvane
