#include "battleview/stage/MissionInstanceVisualizer.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/abilities/Ability.h"
#include "battle/abilities/events.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionManager.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/events.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/CharacterXML.h"
#include "battleview/hud/BattleHUDs.h"
#include "battleview/hud/MissionAbilityHUD.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/MissionLoadingScreen.h"
#include "battleview/stage/events.h"
#include "engine/space/SpaceView.h"
#include "engine/ui/Pointer.h"
#include "features/launch/TipsAndSplashLoadScreenController.h"
#include "features/quests/QuestManager.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/RunningTutorials.h"
#include "ui/SoundManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

/// Reports taps on figures.
struct FigureTaps : engine::Component, engine::ClickListener {
  void OnPointerClick(const engine::PointerEvent& event) override {
    // Ignore camera drags that end on an enemy.
    constexpr float tremble = 20;
    const engine::Vec2 way = event.position - event.pressed;
    if (std::hypot(way.x, way.y) > tremble) return;
    const auto* view = Object().Get<engine::SpaceView>();
    const engine::SceneObject* figure = view->ObjectAt(event.pixels, engine::Layers::Rift);
    const auto* spawner = figure ? figure->GetInParents<CharacterSpawnController>() : nullptr;
    if (spawner && spawner->character) EventManager::Fire(ClickedCharacterMessage(spawner->character->uniqueID));
  }
};

void PlayMusic(const char* track) {
  if (SoundManager::instance) SoundManager::instance->changeMusicTrack(track);
}

}  // namespace

// --- start ---

void MissionInstanceVisualizer::AttachToInstance(std::shared_ptr<MissionInstance> mission, OnReady onReady) {
  ScreenDirector::Director().LoadScreen("Combat", [mission, onReady](MissionInstanceVisualizer& screen) {
    screen.setMissionInstance(mission);
    const auto begin = [&screen, onReady](TipsAndSplashLoadScreenController& loading) {
      ScreenDirector& director = ScreenDirector::Director();
      screen.LoadFirstStageOn(loading);
      if (director.CurrentScreen() != &loading) director.PushScreen(loading);
      director.PushBelowCurrentScreen(screen);
      loading.SetIsReadyToLoad(true);
      onReady(screen.animationScriptController());
    };
    if (TipsAndSplashLoadScreenController* loading = MissionLoadingScreen::Take()) return begin(*loading);
    ScreenDirector::Director().LoadScreen("LoadScreen", [begin](TipsAndSplashLoadScreenController& loading) {
      loading.SetTitleText(Localized("missionload_loading_mission"));
      loading.SetIsReadyToLoad(false);
      loading.Init(LoadingDestination::Mission);
      loading.SetLoadingTipText();
      begin(loading);
    });
  });
}

void MissionInstanceVisualizer::setMissionInstance(std::shared_ptr<MissionInstance> mission) {
  mission_ = mission;
  commands_ = std::make_unique<PlayerCommands>(mission);
  SetMissionData(mission, {.forceSaveReplay = true, .speed = [this] { return Speed(); }});
}

engine::Routine MissionInstanceVisualizer::ShowTestBattle(std::shared_ptr<MissionInfo> info) {
  const auto battle = std::make_shared<MissionInstance>(std::move(info), true);
  battle->visualizerAttached = true;
  setMissionInstance(battle);
  MissionInstanceVisualizer::BeginScreen();
  battle->stagehand = animationScriptController();
  battle->beginMission();
  co_await LoadFirstStage();
  for (;; co_await engine::NextFrame()) battle->tick();
}

void MissionInstanceVisualizer::Bind(engine::Binding& bind) {
  BaseMissionVisualizer::Bind(bind);
  bind("autoplayHUD", autoplayHUD_);
  bind("combatEffectsButton", combatEffectsButton_, engine::Need::Optional);
  bind("heroesInfoButton", heroesInfoButton_, engine::Need::Optional);
  bind("chatHud", chatHud_, engine::Need::Optional);
  bind("bossChatButton", bossChatButton_, engine::Need::Optional);
  bind.Action(
      "quitMission", [this] { AskToQuit(); }, engine::Need::Optional);
}

void MissionInstanceVisualizer::BeginScreen() {
  BaseMissionVisualizer::BeginScreen();
  PlayMusic("combatmusic");
  if (mission_ && IsTutorial())  // tutorials explain the screen themselves
    for (const auto& button : {combatEffectsButton_, heroesInfoButton_}) SafeSetActive(button, false);
  if (mission_ && !space_->Object().Get<FigureTaps>()) {
    space_->Object().Add<FigureTaps>();
    ListenToBattle();
  }
}

void MissionInstanceVisualizer::EndScreen() {
  BaseMissionVisualizer::EndScreen();
  // Battles of testers must not be reported.
  const auto* manager = Services::Find<MissionManager>();
  if (mission_ && manager && manager->currentVisibleInstance() == mission_)
    EventManager::Fire(ShutdownMissionEvent(mission_->missionInfo));
  PlayMusic("mainmusic");
}

void MissionInstanceVisualizer::SetAutoplay() {
  const auto* manager = Services::Find<MissionManager>();
  const MissionType type = mission_->missionInfo->missionType;
  const bool isDuel = IsCompetition() || type == MissionType::FriendlyBattle;
  mission_->autoPlayState = isDuel || !manager ? AutoplayState::Off : manager->DefaultAutoplayState;
  mission_->autoPlaySpeed = MissionManager::defaultAutoplaySpeed;
}

// --- running battle ---

void MissionInstanceVisualizer::ListenToBattle() {
  commands_->showArrows = [this](const PlayerCommands::Arrows& arrows) {
    const auto* tutorials = Services::Find<RunningTutorials>();
    const bool isHidden = arrowsHidden_ || (tutorials && tutorials->HidesCombatArrows());
    for (const auto& board : billboards_) {
      if (!board || !board->getCharacter()) continue;
      const auto arrow = arrows.find(board->getCharacter()->uniqueID);
      board->setArrow(arrow == arrows.end() || isHidden ? CharacterBillboard::ArrowType::None : arrow->second);
      // Units that can be resurrected must be visible to be tapped. Others may still be fading away.
      if (CharacterSpawnController* spawner = board->getSpawner();
          spawner && spawner->controller() && board->getCharacter()->Dead && spawner->FigureSpot().alpha == 1)
        spawner->controller()->setKilled(arrow == arrows.end());
    }
  };
  commands_->showOutOfReach = [this](const QxGukey& uniqueID) {
    FloatyTextMessage answer;
    answer.uniqueID = uniqueID;
    answer.text = Localized("combat_out_of_reach");
    answer.floatyTextType = FloatyTextType::Status;
    ShowFloatyText(answer);
  };
  commands_->showSelected = [this](const QxGukey& uniqueID) { OnSelect(uniqueID, {}); };
  commands_->showPreferred = [this](const QxGukey& uniqueID) {
    const auto mark = [this](const QxGukey& unit, bool shown) {
      if (unit.IsEmpty()) return;
      CharacterSpawnController* spawner = GetSpawnControllerForCharacter(unit);
      if (spawner && spawner->controller()) spawner->controller()->setTargetted(shown);
    };
    mark(preferred_, false);
    mark(preferred_ = uniqueID, true);
  };
  Listen<ClickedCharacterMessage>([this](const auto& message) {
    if (!ignoreCharacterInput && !Director().IsWaitingShieldActive() && TutorialAllows(message.uniqueID))
      commands_->Click(message.uniqueID);
  });
  Listen<TutorialCountPlayerAttackMessage>(
      [](const auto&) { EventManager::Fire(TutorialSignal(TutorialSignal::Kind::PlayerAttack)); });
  Listen<TutorialCountEnemyAttackMessage>(
      [](const auto&) { EventManager::Fire(TutorialSignal(TutorialSignal::Kind::EnemyAttack)); });
  Listen<TutorialCountEnemyDeathMessage>([](const auto& message) {
    EventManager::Fire(TutorialSignal(TutorialSignal::Kind::EnemyDeath, {}, message.placementOrder));
  });
  Listen<CharacterRequestUseAbilityMessage>([this](const auto& message) { commands_->Choose(message.abilityIndexID); });
  Listen<SelectCharacterMessage>([this](const auto& message) {
    OnSelect(message.uniqueID, message.abilityCooldowns);
    // During autoplay there is nothing to choose, and the marked ability would often be the wrong one.
    if (mission_->autoPlayState == AutoplayState::Active) SafeSetActive(missionAbilityHUD_, false);
  });
  Listen<ToggleAbilityHUD>([this](const auto& message) { ToggleAbilities(message.show); });
  Listen<AutoplaySettingChangedMessage>([this](const auto&) {
    if (mission_->autoPlayState == AutoplayState::Active) {
      commands_->showArrows({});  // also hides the dead who could have been resurrected
      commands_->ShowPreferred();
    }
    if (mission_->autoPlayState != AutoplayState::Off) return;
    commands_->showPreferred({});
    if (mission_->acceptingUserClicks()) AskPlayer();
  });
  Listen<HideHUDEvent>([this](const auto& message) {
    if (victoryCameraSince_ == 0) HideHUD(message.hide);  // nothing may appear over the victory
  });
  Listen<AbilityUsedMessage>([this](const auto& message) {
    const bool isOurs = BattleEntity::IsSameTeam(message.attacker->teamType, TeamType::Player);
    const JsonObject& defs = GameData::Current().gameDefs;
    const char* const allowed =
        isOurs ? "mission_ability_use_panel_player_enabled" : "mission_ability_use_panel_opponent_enabled";
    const CharacterSpawnController* spawner = GetSpawnControllerForCharacter(message.attacker->uniqueID);
    if (!abilityUsePanel_ || !spawner || !defs.GetOr(allowed, false) || flags_.contains("abilityNameUIDisabled"))
      return;
    abilityUsePanel_->MakeRoomForBosses(bossHUD_ && bossHUD_->HasActiveBillboards());
    abilityUsePanel_->show(spawner->character, message.ability->name(),
                           defs.GetOr("mission_ability_use_panel_duration_seconds", 1.0f));
  });
  Listen<PreBattleCompleteMessage>([this](const auto& message) {
    if (message.mission == mission_.get()) Celebrate();
  });
  Listen<ShowGameOverScreenMessage>([this](const auto& message) {
    if (message.quit) return ShowDefeat(true);
    Run([](MissionInstanceVisualizer& screen) -> engine::Routine {
      co_await engine::Seconds(lastFall);
      screen.ShowDefeat(false);
    }(*this));
  });
  Listen<MissionCompleteEvent>([this](const auto& message) {
    if (message.info == mission_->missionInfo) Run(ShowResults(message.results));
  });
}

bool MissionInstanceVisualizer::TutorialAllows(const QxGukey& unit) const {
  const auto* tutorials = Services::Find<RunningTutorials>();
  if (!IsTutorial() || !tutorials) return true;
  const BattleEntity* tapped = mission_->getCharacterByID(unit);
  return tapped && tutorials->CanClickCharacter(tapped->XmlName());
}

bool MissionInstanceVisualizer::IsTutorial() const {
  return mission_->missionInfo->missionType == MissionType::QuestMission;
}

void MissionInstanceVisualizer::OnStep() {
  BaseMissionVisualizer::OnStep();
  ShowChat();
  if (mission_ && stageLoaded_) PlayFidgets();
}

/// With bosses there is only room for a button.
void MissionInstanceVisualizer::ShowChat() {
  if (!mission_ || (!chatHud_ && !bossChatButton_)) return;
  const bool isAllowed = !IsTutorial() && !allHUDHidden_ && LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted();
  const bool hasBosses = bossHUD_ && bossHUD_->HasActiveBillboards();
  SafeSetActive(chatHud_, isAllowed && !hasBosses);
  SafeSetActive(bossChatButton_, isAllowed && hasBosses);
}

void MissionInstanceVisualizer::OnSelect(const QxGukey& uniqueID, const std::vector<std::int32_t>& cooldowns) {
  CharacterSpawnController* acting = GetSpawnControllerForCharacter(uniqueID);
  if (!acting) return;
  for (const auto& board : billboards_) {
    if (!board || !board->getSpawner()) continue;
    const bool isIt = board->getSpawner() == acting;
    board->setHighlight(isIt);
    if (auto* figure = board->getSpawner()->controller()) figure->highlight(isIt);
  }
  ToggleAbilities(true);
  for (const Team* team : {mission_->playerTeam.get(), mission_->opponentTeam.get()})
    if (team)
      for (const auto& unit : team->getAllEntities())
        if (unit->uniqueID == uniqueID) missionAbilityHUD_->setCharacter(unit, cooldowns);
}

/// Lets the player choose an action.
void MissionInstanceVisualizer::AskPlayer() {
  const BattleEntity& actor = *mission_->currentlyActiveEntity;
  OnSelect(actor.uniqueID, {});
  commands_->Choose(actor.Abilities.front()->indexID);
}

void MissionInstanceVisualizer::ShowTargetArrows(bool shown) {
  arrowsHidden_ = !shown;
  if (mission_->acceptingUserClicks() && mission_->autoPlayState == AutoplayState::Off) AskPlayer();
}

void MissionInstanceVisualizer::ToggleAbilities(bool show) {
  if (!show)
    for (const auto& board : billboards_) {
      if (!board) continue;
      board->setArrow(CharacterBillboard::ArrowType::None);
      board->setHighlight(false);
      if (CharacterSpawnController* spawner = board->getSpawner(); spawner && spawner->controller())
        spawner->controller()->highlight(false);
    }
  if (!allHUDHidden_) SafeSetActive(missionAbilityHUD_, show);
}

void MissionInstanceVisualizer::HideHUD(bool hide) {
  allHUDHidden_ = hide;
  SafeSetActive(missionAbilityHUD_, !hide && mission_->acceptingUserClicks());
  SafeSetActive(billboardParent_, !hide);
}

void MissionInstanceVisualizer::playAnimationForCharacter(const BattleEntity& unit, std::string_view animation,
                                                          AnimationSequenceGroup& group) {
  AnimationSequence& sequence = group.getOrCreateSequenceForCharacter(unit.uniqueID);
  EffectSequence_PlayAnimation step;
  step.charUniqueID = unit.uniqueID;
  step.animName = animation;
  sequence.At(0).effects.push_back(std::move(step));
  if (!unit.xml) return;
  for (const AnimationEntry& entry : unit.xml->AnimationEntries)
    if (entry.Name == animation)
      for (const AnimationEventFXList& event : entry.AnimationFX)
        for (const auto& block : event.FXList)
          if (auto effect = factoryFromData(unit.uniqueID, unit.uniqueID, *block))
            sequence.When(event.Name, unit.uniqueID).effects.push_back(std::move(*effect));
}

void MissionInstanceVisualizer::PlayFidgets() {
  std::shared_ptr<AnimationSequenceGroup> group;
  for (const TeamType team : {TeamType::Player, TeamType::Opponent})
    for (const auto& spawner : SpawnersOf(team)) {
      if (!spawner || !spawner->character || spawner->character->Dead || !spawner->checkIdle()) continue;
      if (!spawner->controller() || !spawner->controller()->IsPlayingAnimation("idle")) continue;
      if (!group) group = std::make_shared<AnimationSequenceGroup>();
      playAnimationForCharacter(*spawner->character, "fidget", *group);
    }
  if (!group) return;
  group->desiredPlaybackSpeed = std::max(1.0f, Speed());
  controller_->playAnimationGroup(group, false);
}

/// Asks for confirmation, because a tap by mistake must not lose the battle. The battle pauses until then.
void MissionInstanceVisualizer::AskToQuit() {
  if (!mission_) return;
  const auto goOn = [this, wasPaused = mission_->combatIsPaused(),
                     playedItself = mission_->autoPlayState == AutoplayState::Active] {
    mission_->SetCombatIsPaused(wasPaused);
    if (playedItself) EventManager::Fire(RequestAutoplayToggleMessage());
  };
  const auto giveUp = [this, goOn] {
    goOn();
    mission_->quitMission();
  };
  mission_->SetCombatIsPaused(true);
  BasicDialogPresenter::PresentBasicDialog("WarningDialog", {.title = "combat_quit_title",
                                                             .message = "combat_quit_message",
                                                             .onConfirmed = Bound(this, giveUp),
                                                             .onCancelled = Bound(this, goOn),
                                                             .showsCancelButton = true,
                                                             .confirmButtonTitle = "game_over_end",
                                                             .cancelButtonTitle = "combat_quit_cancel"});
}

bool MissionInstanceVisualizer::OnBackButtonClicked() {
  if (autoplayHUD_) autoplayHUD_->PressQuit();
  return true;
}

}  // namespace corvane
