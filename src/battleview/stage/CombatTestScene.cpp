#include "battleview/stage/CombatTestScene.h"

#include "account/Team.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/MissionInfo.h"
#include "battle/flow/events.h"
#include "battle/show/AnimationSequenceGroup.h"
#include "battle/units/Character.h"
#include "battleview/hud/AIHintPanels.h"
#include "battleview/hud/CombatStatsController.h"
#include "battleview/stage/CharacterAnimationController.h"
#include "battleview/stage/events.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameDataManager.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

constexpr std::string_view usual =
    "mission_story_1_3 knight_fire reedbow_nature pistoleer_water lampwright_fire tidewarden_water";

constexpr std::pair<TeamType, std::string_view> sides[] = {{TeamType::Player, "Player"},
                                                           {TeamType::Opponent, "Opponent"}};

}  // namespace

// --- buttons ---

void AnimTestButton::Bind(engine::Binding& bind) {
  bind.Value("anim", anim);
  bind.Value("team", team, TeamType::Player, sides);
}

engine::Button& AnimTestButton::GetButton() const { return Object().GetOrAdd<engine::Button>(); }

// --- scene ---

void CombatTestScene::Bind(engine::Binding& bind) {
  using enum engine::Need;
  MissionInstanceVisualizer::Bind(bind);
  bind("tools", tools_, Optional);
  bind("animButtons", animButtons_, Optional);
  bind("locks", locks_, Optional);
  bind("focus", focus_, Optional);
  const std::pair<const char*, void (CombatTestScene::*)()> actions[] = {
      {"ToggleTools", &CombatTestScene::ToggleTools},
      {"incrementFocusHero", &CombatTestScene::incrementFocusHero},
      {"incrementFocusEnemy", &CombatTestScene::incrementFocusEnemy},
      {"useHighHealth", &CombatTestScene::useHighHealth},
      {"ShowHints", &CombatTestScene::ShowHints}};
  for (const auto& [name, action] : actions)
    bind.Action(
        name, [this, action = action] { (this->*action)(); }, Optional);
  bind.Action(
      "setSpeed", [this] { setSpeed(speed_ >= 4 ? 0.25f : speed_ * 2); }, Optional);
  bind.Action(
      "ShowStats", [] { CharacterBillboard::showsStats = !CharacterBillboard::showsStats; }, Optional);
  bind.Action(
      "ShowStatistics", [this] { CombatStatsController::ToggleLiveView(getMissionInstance()); }, Optional);
}

void CombatTestScene::BeginScreen() {
  if (!hasBegun_) Run(Load());
  hasBegun_ = true;
}

engine::Routine CombatTestScene::Load() {
  co_await GameDataManager::LoadAllGameData();
  const std::string chosen = BuildConfig::GetStrConfigValue("COMBAT_TEST");
  std::vector<std::shared_ptr<BattleEntity>> heroes;
  std::string mission;
  for (const std::string_view word : Split(chosen.empty() ? usual : std::string_view(chosen), ' ')) {
    if (mission.empty())
      mission = word;
    else if (auto hero = Character::factoryFromHeroString(std::string(word) + " 4 30 false"))
      heroes.push_back(std::move(hero));
  }
  for (const auto& hero : heroes) hero->uniqueID = QxGukey::NewRandom();
  const auto info = std::make_shared<MissionInfo>(heroes, mission, MissionType::TestBattle, QxGukey(), 10);
  info->missionName = mission;
  ListenToTester();
  co_await ShowTestBattle(info);
}

// --- actions of testers ---

void CombatTestScene::ListenToTester() {
  for (const auto& button : animButtons_)
    button->GetButton().onClick.Add([this, &shown = *button] { clickedAnimButton(shown); });
  Listen<RequestAutoplayToggleMessage>([this](const auto&) {
    getMissionInstance()->requestAutoplayToggleMessage();
    EventManager::Fire(AutoplaySettingChangedMessage());
  });
  Listen<RequestAutoplaySpeedShiftMessage>([this](const auto&) {
    getMissionInstance()->requestAutoplaySpeedShiftMessage();
    EventManager::Fire(AutoplaySpeedSettingChangedMessage());
  });
  Listen<ClickedCharacterMessage>([this](const auto& message) {
    BattleEntity* hero = ignoreCharacterInput ? Focused(TeamType::Player) : nullptr;
    BattleEntity* target = getMissionInstance()->getCharacterByID(message.uniqueID);
    if (hero && target) Use(*hero, selectedAbility_, *target);
  });
  Listen<CharacterRequestUseAbilityMessage>([this](const auto& message) {
    const BattleEntity* hero = ignoreCharacterInput ? Focused(TeamType::Player) : nullptr;
    for (std::size_t i = 0; hero && i < hero->Abilities.size(); ++i)
      if (hero->Abilities[i]->indexID == message.abilityIndexID) selectedAbility_ = i;
  });
}

void CombatTestScene::ToggleTools() {
  const bool opens = !tools_->ActiveSelf();
  tools_->SetActive(opens);
  ignoreCharacterInput = opens;
  getMissionInstance()->SetCombatIsPaused(opens);
  if (opens) return Select();
  getMissionInstance()->autoPlayState = AutoplayState::Active;
  EventManager::Fire(AutoplaySettingChangedMessage());
  if (getMissionInstance()->acceptingUserClicks()) getMissionInstance()->doAIAction();
}

BattleEntity* CombatTestScene::Focused(TeamType side) const {
  const auto living = getMissionInstance()->getEntitiesFromTeam(side, false, true);
  return living.empty() ? nullptr : living[(side == TeamType::Player ? focusHero_ : focusEnemy_) % living.size()];
}

void CombatTestScene::Select() {
  const BattleEntity* hero = Focused(TeamType::Player);
  if (!hero) return;
  for (const auto& ability : hero->Abilities) ability->cooldownRemaining = 0;
  OnSelect(hero->uniqueID, {});
}

void CombatTestScene::incrementFocusHero() {
  ++focusHero_;
  selectedAbility_ = 0;
  Select();
}

void CombatTestScene::incrementFocusEnemy() {
  ++focusEnemy_;
  const BattleEntity* enemy = Focused(TeamType::Opponent);
  for (const auto& spawner : SpawnersOf(TeamType::Opponent))
    if (spawner && spawner->controller())
      spawner->controller()->setTargetted(enemy && spawner->character->uniqueID == enemy->uniqueID);
}

void CombatTestScene::setSpeed(float speed) { engine::Driver::Current().SetTimeScale(speed_ = speed); }

void CombatTestScene::useHighHealth() {
  getMissionInstance()->Interfere([this](ShowGroup& group) {
    for (BattleEntity* unit : getMissionInstance()->allCharacters) {
      if (unit->Dead) continue;
      unit->SetStatBaseValue(StatType::HP, 100 * unit->getBaseValue(StatType::HP, true, true));
      unit->SetCurrentHP(unit->getStatValue(StatType::HP));
      group.At(unit).UpdateHP(*unit);
    }
  });
}

void CombatTestScene::Use(BattleEntity& actor, std::size_t ability, BattleEntity& target) {
  if (ability >= actor.Abilities.size()) return;
  getMissionInstance()->Interfere([&](ShowGroup& group) {
    group.OnShown(Bound(this, [this] {
      if (ignoreCharacterInput) Select();  // the action has hidden the abilities
    }));
    getMissionInstance()->useAbilityOnTarget(*actor.Abilities[ability], actor, target);
    actor.Abilities[ability]->cooldownRemaining = 0;
  });
}

void CombatTestScene::clickedAnimButton(const AnimTestButton& button) {
  constexpr std::string_view ability = "ability";
  const TeamType others = BaseMissionData::opposingTeam(button.team);
  BattleEntity* actor = Focused(button.team);
  BattleEntity* target = Focused(others);
  if (!actor || !target) return;
  if (button.anim.starts_with(ability)) {
    const int number = button.anim.size() > ability.size() ? button.anim[ability.size()] - '0' : 0;
    if (number >= 1 && number <= 9) Use(*actor, static_cast<std::size_t>(number) - 1, *target);
  } else if (button.anim == "damage10") {
    getMissionInstance()->Interfere([&](ShowGroup& group) {
      actor->SetCurrentHP(actor->HP() - 0.1f * actor->getStatValue(StatType::HP));
      group.At(actor).UpdateHP(*actor);
    });
  } else {
    const auto group = std::make_shared<AnimationSequenceGroup>();
    playAnimationForCharacter(*actor, button.anim, *group);
    group->desiredPlaybackSpeed = 1;
    controller_->playAnimationGroup(group, false);
  }
}

/// Shows or hides the hints for the focused hero's AI.
void CombatTestScene::ShowHints() {
  const BattleEntity* focused = Focused(TeamType::Player);
  if (!locks_ || !focus_ || !focused) return;
  const bool shown = !locks_->Object().ActiveSelf();
  locks_->Object().SetActive(shown);
  focus_->Object().SetActive(shown);
  const auto characters = [this](TeamType side) {
    FocusTargetPanel::Team found;
    for (const auto& unit : getMissionInstance()->getTeam(side)->getAllEntities())
      found.push_back(std::static_pointer_cast<Character>(unit));
    return found;
  };
  const auto enemies = characters(TeamType::Opponent);
  focus_->configure(enemies.size());
  focus_->setTeam(enemies);
  for (const auto& hero : characters(TeamType::Player)) {
    if (hero.get() != focused) continue;
    locks_->setCharacter(hero);
    focus_->setCharacter(hero);
  }
}

// --- battle ---

void CombatTestScene::SetAutoplay() { GetMissionData()->autoPlayState = AutoplayState::Active; }

}  // namespace corvane
