#include "battleview/replays/CoopReplayVisualizer.h"

#include "account/ClientAccountData.h"
#include "battle/show/events.h"
#include "battle/units/Character.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/results/ResultDialogs.h"
#include "features/coop/QxCoopTask.h"
#include "features/coop/events.h"
#include "features/notifications/NotificationsManager.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void CoopReplayVisualizer::PlayCoopReplay(std::shared_ptr<ReplayData> replay, std::shared_ptr<QxCoopTask> task) {
  Play("CoopReplay", LoadingDestination::Coop, [replay, task](ReplayVisualizer& screen) {
    dynamic_cast<CoopReplayVisualizer&>(screen).coopTask_ = task;
    screen.setReplayData(replay);
  });
}

void CoopReplayVisualizer::BeginScreen() {
  ReplayVisualizer::BeginScreen();
  if (!GameData::Current().gameDefs.GetOr("mission_ability_use_panel_coop_dungeon_enabled", true)) return;
  Listen<SimpleAbilityUsedMessage>([this](const SimpleAbilityUsedMessage& message) {
    constexpr float seconds = 2;
    if (message.attacker.empty() || !abilityUsePanel_) return;
    auto& hero = heroes_[message.attacker];
    if (!hero) hero = Character::FromHeroKey(message.attacker);
    abilityUsePanel_->MakeRoomForBosses(bossHUD_ && bossHUD_->HasActiveBillboards());
    if (hero) abilityUsePanel_->show(hero, Localized(message.ability), seconds);
  });
}

void CoopReplayVisualizer::SetAutoplay() {
  const int speed = GameData::Current().gameDefs.GetOr("coop_dungeon_auto_play_speed", 2);
  StartWith(AutoplayState::Active, static_cast<AutoplaySpeedSettings>(std::clamp(speed, 1, 3)));
}

void CoopReplayVisualizer::ShowResult() {
  if (!coopTask_ || coopTask_->record().result == QxMission_MissionResult::Victory) return Leave();
  ScreenDirector::Director().PushDialogWithKey("Defeat", [this](DefeatDialog& dialog) {
    dialog.Show(missionData_->missionInfo, false, Bound(this, [this](bool) { Leave(); }));
  });
}

void CoopReplayVisualizer::Leave() {
  if (coopTask_)
    LocalPlayer().Get<ClientNotificationsManager>().AddNotif(std::make_shared<CoopReplayCompleteEvent>(coopTask_));
  DoPopScreen();
}

}  // namespace corvane
