#include "features/tutorial/TutorialBattle.h"

#include "account/ClientAccountData.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/units/Character.h"
#include "battleview/hud/CharacterBillboard.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/MissionInstanceVisualizer.h"
#include "features/tutorial/TutorialGameCommands.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using Outcome = TutorialCommandBase::Outcome;

MissionInstanceVisualizer* BattleOnScreen() {
  return dynamic_cast<MissionInstanceVisualizer*>(BaseMissionVisualizer::GetCurrentVisualizer());
}

void IgnoreCharacterTaps(bool ignore) {
  if (auto* battle = BattleOnScreen()) battle->ignoreCharacterInput = ignore;
}

std::vector<QxGukey> HeroesNamed(const std::vector<std::string>& names) {
  std::vector<QxGukey> ids;
  const auto& all = LocalPlayer().getAllHeroes();
  for (const std::string& name : names)
    if (const auto hero = std::ranges::find(all, name, &Character::BaseXMLName); hero != all.end())
      ids.push_back((*hero)->uniqueID);
  return ids;
}

void LaunchTutorialBattle(const std::string& regionKey, const std::string& nodeKey, std::vector<QxGukey> heroes,
                          std::function<void()> leaveScreens) {
  QxMission_BeginStoryMissionRequest request;
  request.regionKey = regionKey;
  request.nodeKey = nodeKey;
  request.airshipID = LocalPlayer().firstAvailableAirshipID(BusyContext::Any);
  request.characterIDs = std::move(heroes);
  if (request.characterIDs.empty())
    Logger::Error("A tutorial starts a battle without heroes", Logger::LocalAndRemote,
                  {{"regionKey", regionKey}, {"nodeKey", nodeKey}});
  if (!leaveScreens)
    leaveScreens = [battle = engine::Ref(BattleOnScreen())] {
      if (battle) ScreenDirector::Director().Close(*battle);
    };
  NodeBattle{.launch = {},
             .missionType = MissionType::QuestMission,
             .description = "Tutorial battle",
             .leaveScreens = std::move(leaveScreens)}
      .Begin(std::move(request));
}

// --- units ---

CharacterBillboard* TutorialUnit::Marker() const {
  const auto place = ParseInteger<std::int32_t>(Trim(spawner));
  if (!place) throw FormatError("'" + spawner + "' is not a position of a unit");
  const auto* battle = BattleOnScreen();
  const TeamType side = team == EntityTeamType::Enemy ? TeamType::Opponent : TeamType::Player;
  return battle ? battle->GetBillboardForCharacterSpawner(side, *place) : nullptr;
}

void TutorialCommand_PlayAnimation::Describe(Fields& f) {
  f("entityteam", entity.team);
  f("entityspawner", entity.spawner);
  f("animation", animation);
}
Outcome TutorialCommand_PlayAnimation::Execute(TutorialInstance&) const {
  if (const auto* marker = entity.Marker()) marker->getSpawner()->playAnimation(animation, 1);
  return Outcome::Done;
}

void TutorialCommand_HideCharacter::Describe(Fields& f) {
  f("entityteam", entity.team);
  f("entityspawner", entity.spawner);
  f("hide", hide);
  f("doFade", doFade);
}
Outcome TutorialCommand_HideCharacter::Execute(TutorialInstance&) const {
  const CharacterBillboard* marker = entity.Marker();
  if (!marker) return Outcome::Done;
  if (!doFade)
    marker->getSpawner()->Object().SetActive(!hide);
  else if (CharacterAnimationController* figure = marker->getSpawner()->controller())
    figure->setKilled(hide);
  marker->Object().SetActive(!hide);
  return Outcome::Done;
}

void TutorialCommand_PlayCameraSequence::Describe(Fields& f) {
  f("attackerteam", attacker.team);
  f("attackerspawner", attacker.spawner);
  f("targetspawner", targetSpawner);
  f("camerasequence", cameraSequence);
}
Outcome TutorialCommand_PlayCameraSequence::Execute(TutorialInstance&) const {
  const TutorialUnit target{attacker.team == EntityTeamType::Player ? EntityTeamType::Enemy : EntityTeamType::Player,
                            targetSpawner};
  if (!ParseInteger<std::int32_t>(attacker.spawner) || !ParseInteger<std::int32_t>(targetSpawner)) return Outcome::Done;
  const CharacterBillboard *from = attacker.Marker(), *to = target.Marker();
  if (!from || !to || !from->getCharacter() || !to->getCharacter()) return Outcome::Done;
  EffectSequence_ActionCameraSequence flight;
  flight.duration = EffectSequence_ActionCameraSequence::longest;  // a shorter time would show the bars again at once
  flight.attackerUniqueID = from->getCharacter()->uniqueID;
  flight.targetUniqueID = to->getCharacter()->uniqueID;
  flight.sequenceIdent = cameraSequence;
  const auto group = std::make_shared<AnimationSequenceGroup>();
  group->desiredPlaybackSpeed = 1;
  group->getOrCreateSequenceForCharacter(flight.targetUniqueID).At(0).effects.push_back(std::move(flight));
  BattleOnScreen()->animationScriptController()->playAnimationGroup(group, false);
  return Outcome::Done;
}

// --- rules of the battle ---

Outcome TutorialCommand_PauseCombat::Execute(TutorialInstance&) const {
  if (const auto* battle = BattleOnScreen()) battle->getMissionInstance()->SetCombatIsPaused(true);
  return Outcome::Done;
}

void TutorialCommand_UnpauseCombat::Describe(Fields& f) { f("autoplay", autoplay); }
Outcome TutorialCommand_UnpauseCombat::Execute(TutorialInstance&) const {
  const auto* battle = BattleOnScreen();
  if (!battle) return Outcome::Done;
  battle->getMissionInstance()->SetCombatIsPaused(false);
  if (autoplay) {
    battle->getMissionInstance()->autoPlayState = AutoplayState::Active;
    EventManager::Fire(AutoplaySettingChangedMessage());
  }
  return Outcome::Done;
}

void TutorialCommand_ModifyMission::Describe(Fields& f) {
  f("missionid", missionID);
  f("disablerewards", disableRewards);
  f("disablevictoryscreen", disableVictoryScreen);
  f("resetautoplay", resetAutoplay);
  f("resetautoplayspeed", resetAutoplaySpeed);
  f("setheroarrowvisibility", setHeroArrowVisibility);
}
Outcome TutorialCommand_ModifyMission::Execute(TutorialInstance&) const {
  auto* battle = BattleOnScreen();
  if (!battle) return Outcome::Done;
  MissionInstance& mission = *battle->getMissionInstance();
  if (missionID.empty() || missionID == mission.missionInfo->missionXMLFilename) {
    if (disableRewards) mission.grantRewardsOnMissionSuccess = false;
    if (disableVictoryScreen) mission.showVictoryScreenOnMissionSuccess = false;
    if (!setHeroArrowVisibility.empty()) battle->ShowTargetArrows(setHeroArrowVisibility == "1");
  }
  if (resetAutoplay) mission.autoPlayState = AutoplayState::Off;
  if (resetAutoplaySpeed) mission.autoPlaySpeed = AutoplaySpeedSettings::Normal;
  if (resetAutoplay || resetAutoplaySpeed) {
    EventManager::Fire(AutoplaySpeedSettingChangedMessage());
    EventManager::Fire(AutoplaySettingChangedMessage());
  }
  return Outcome::Done;
}

void TutorialCommand_ModifyCharacter::Describe(Fields& f) {
  f("heroid", heroID);
  f("abilitycamerapct", abilityCameraPct);
}
Outcome TutorialCommand_ModifyCharacter::Execute(TutorialInstance&) const {
  const auto* battle = BattleOnScreen();
  const auto parts = Split(abilityCameraPct, ':');
  if (!battle || heroID.empty() || parts.size() != 2) return Outcome::Done;
  const auto units = battle->getMissionInstance()->getEntitiesFromTeam(TeamType::Player, true, true);
  const auto unit = std::ranges::find(units, heroID, &BattleEntity::BaseXMLName);
  if (unit == units.end()) return Outcome::Done;
  for (const auto& ability : (*unit)->Abilities) {
    if (ability->rules().Name != parts[0]) continue;
    const auto percent = ParseInteger<std::int32_t>(parts[1]);
    ability->actionCamChance = percent ? std::optional(static_cast<float>(*percent) / 100) : std::nullopt;
    break;
  }
  return Outcome::Done;
}

void TutorialCommand_SetMissionVisualizerFlag::Describe(Fields& f) {
  f("id", id);
  f("value", value);
}
Outcome TutorialCommand_SetMissionVisualizerFlag::Execute(TutorialInstance&) const {
  if (auto* battle = BattleOnScreen())
    for (const std::string& flag : id) battle->setFlag(flag, value);
  return Outcome::Done;
}

// --- start and end ---

void TutorialCommand_LaunchNodeMission::Describe(Fields& f) {
  f("regionkey", regionKey);
  f("nodekey", nodeKey);
  f("requiredheroes", requiredHeroes);
}
Outcome TutorialCommand_LaunchNodeMission::Execute(TutorialInstance&) const {
  // The server offers the team of this battle for the next one, so the player's last team should not change.
  const auto region = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(regionKey);
  std::vector<QxGukey> team = region ? region->lastUsedTeam() : std::vector<QxGukey>();
  std::erase_if(team, [](const QxGukey& id) { return !LocalPlayer().getHeroByID(id); });
  LaunchTutorialBattle(regionKey, nodeKey, team.empty() ? HeroesNamed(requiredHeroes) : std::move(team));
  return Outcome::Done;
}

Outcome TutorialCommand_ExitMission::Execute(TutorialInstance&) const {
  if (auto* battle = BattleOnScreen()) battle->DoRemoveScreenActions();
  return Outcome::Done;
}

}  // namespace corvane
