#include "battleview/replays/ReplayVisualizer.h"

#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/ReplayData.h"
#include "battle/show/events.h"
#include "battle/units/Character.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/replays/ReplayDialogs.h"
#include "battleview/stage/events.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "ui/SoundManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

constexpr float closingWait = 2;  // seconds after the last blow

void PlayMusic(const char* track) {
  if (SoundManager::instance) SoundManager::instance->changeMusicTrack(track);
}

}  // namespace

// --- mission ---

ReplayMission::ReplayMission(std::shared_ptr<ReplayData> replay)
    : BaseMissionData(replay->missionInfo), replay_(std::move(replay)) {
  visualizerAttached = true;
}

void ReplayMission::preStageBegin() {
  BaseMissionData::preStageBegin();
  for (BattleEntity* unit : allCharacters) {
    const bool isFresh = currentStage_ == 0 || BattleEntity::IsSameTeam(unit->teamType, TeamType::Opponent);
    if (isFresh && unit->maxHPOnMissionBegin) unit->SetCurrentHP(unit->getStatValue(StatType::HP));
  }
}

// --- start ---

void ReplayVisualizer::PlayReplay(std::shared_ptr<ReplayData> replay, const std::string& customLoadingScreenAsset,
                                  const std::string& customLoadingScreenTip) {
  Play(
      "Replay", LoadingDestination::Replay, [replay](ReplayVisualizer& screen) { screen.setReplayData(replay); },
      customLoadingScreenAsset, customLoadingScreenTip);
}

void ReplayVisualizer::Play(const std::string& screenKey, LoadingDestination destination,
                            std::function<void(ReplayVisualizer&)> prepare, const std::string& loadingScreenAsset,
                            const std::string& loadingScreenTip) {
  const ShieldHold shield = ScreenDirector::Director().RequestWaitingShield();  // until the first picture is visible
  ScreenDirector::Director().LoadScreen(screenKey, [=](ReplayVisualizer& screen) {
    prepare(screen);
    ScreenDirector::Director().LoadScreen("LoadScreen", [=, &screen](TipsAndSplashLoadScreenController& loading) {
      const auto show = Bound(&screen, [&screen, &loading, shield] {
        ScreenDirector::Director().PushScreen(screen);
        ScreenDirector::Director().PushScreen(loading);
      });
      loading.SetTitleText(Localized("missionload_loading_mission"));
      screen.LoadFirstStageOn(loading);
      if (loadingScreenAsset.empty())
        loading.Init(destination, show);
      else
        loading.InitWithAssetNamed(destination, loadingScreenAsset, show);
      loading.SetLoadingTipText(loadingScreenTip);
    });
  });
}

void ReplayVisualizer::setReplayData(std::shared_ptr<ReplayData> replay) {
  mission_ = std::make_shared<ReplayMission>(std::move(replay));
  // Must be subscribed before the screen's own handler.
  Listen<StageCompleteMessage>([this](const auto&) { mission_->incCurrentStage(); });
  SetMissionData(mission_, {});
}

void ReplayVisualizer::Bind(engine::Binding& bind) {
  BaseMissionVisualizer::Bind(bind);
  bind("autoplayHUD", autoplayHUD_);
  bind("chatHud", chatHud_, engine::Need::Optional);
  bind.Action(
      "quitMission", [this] { quitReplay(); }, engine::Need::Optional);
}

void ReplayVisualizer::BeginScreen() {
  BaseMissionVisualizer::BeginScreen();
  PlayMusic("combatmusic");
  Listen<RequestAutoplayToggleMessage>([this](const auto&) {
    if (!mission_) return;
    mission_->toggleAutoplay();
    EventManager::Fire(AutoplaySettingChangedMessage());
  });
  Listen<RequestAutoplaySpeedShiftMessage>([this](const auto&) {
    if (!mission_) return;
    using enum AutoplaySpeedSettings;
    auto& speed = mission_->autoPlaySpeed;
    speed = speed == Normal ? Fast : speed == Fast ? Fastest : Normal;
    ShowSpeed();
  });
}

void ReplayVisualizer::EndScreen() {
  BaseMissionVisualizer::EndScreen();
  PlayMusic("mainmusic");
}

void ReplayVisualizer::SetAutoplay() { StartWith(AutoplayState::Off, AutoplaySpeedSettings::Fastest); }

void ReplayVisualizer::StartWith(AutoplayState state, AutoplaySpeedSettings speed) {
  mission_->autoPlayState = state;
  mission_->autoPlaySpeed = speed;
  ShowSpeed();
}

void ReplayVisualizer::ShowSpeed() {
  AnimationSequenceController::playbackSpeed = mission_->autoPlaySpeedMultiplier();
  EventManager::Fire(AutoplaySpeedSettingChangedMessage());
}

void ReplayVisualizer::OnStageTransitionComplete() {
  if (mission_->currentStage() == 0) {
    for (BattleEntity* unit : mission_->allCharacters) unit->SetCurrentHP(unit->getStatValue(StatType::HP));
    Logger::Guard([this] { ShowHealthAtBeginning(); }, Logger::LocalAndRemote);
  }
  BaseMissionVisualizer::OnStageTransitionComplete();
}

/// Some units start injured or with more health. Show that before the player presses play.
void ReplayVisualizer::ShowHealthAtBeginning() {
  const ReplayData& replay = mission_->Replay();
  const auto health = std::make_shared<AnimationSequenceGroup>();
  auto& shown = health->getOrCreateSequenceForCharacter({}).At(0).effects;
  for (std::size_t i = 0; i < replay.GroupCount() && shown.empty(); ++i) {
    const auto group = replay.Group(i);
    for (const AnimationSequence& sequence : group->sequences)
      for (const AnimationSequenceItem& item : sequence.items)
        std::ranges::copy_if(item.effects, std::back_inserter(shown), [](const EffectStep& step) {
          return std::holds_alternative<EffectSequence_UpdateHP>(step);
        });
  }
  controller_->playAnimationGroup(health, false);
}

bool ReplayVisualizer::OnBackButtonClicked() {
  quitReplay();
  return true;
}

// --- playback ---

void ReplayVisualizer::OnStep() {
  BaseMissionVisualizer::OnStep();
  SafeSetActive(chatHud_, stageLoaded_ && !(bossHUD_ && bossHUD_->HasActiveBillboards()));
  if (!mission_ || !stageLoaded_ || replayComplete_ || !controller_->DoingNothing() ||
      mission_->autoPlayState != AutoplayState::Active)
    return;
  const ReplayData& replay = mission_->Replay();
  if (currentReplayGroupIndex_ < replay.GroupCount()) {
    // Invalid groups are skipped.
    Logger::Guard([&] { controller_->playAnimationGroup(replay.Group(currentReplayGroupIndex_), false); },
                  Logger::LocalAndRemote);
    ++currentReplayGroupIndex_;
  } else if (std::exchange(didFakeWait_, true)) {
    CompleteReplay();
  } else {
    const auto wait = std::make_shared<AnimationSequenceGroup>();
    wait->getOrCreateSequenceForCharacter({}).At(closingWait);
    controller_->playAnimationGroup(wait, false);
  }
}

void ReplayVisualizer::CompleteReplay() {
  if (!std::exchange(replayComplete_, true)) ShowResult();
}

void ReplayVisualizer::ShowResult() {
  const ReplayData& replay = mission_->Replay();
  ReplayCompleteDialogController::Show({.info = mission_->missionInfo,
                                        .playerID = replay.recordingPlayerID,
                                        .opponentID = replay.opponentPlayerID,
                                        .playerWon = replay.playerWon},
                                       Bound(this, [this] { DoPopScreen(); }));
}

}  // namespace corvane
