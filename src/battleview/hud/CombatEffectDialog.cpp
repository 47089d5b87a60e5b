/*
 * Shows combat effects in a dialog with a tab for each category, active effects ahead of the rest,
 * and drives two buttons that open dialogs from a battle. BeginScreen gathers the effects of
 * living units through AddTo, which filters, sorts and drops duplicates; show then starts Fill, a
 * routine that rebuilds the tabs over several frames. Without a battle, BeginScreen leaves the
 * list empty and the caller fills it and calls show. Both buttons run StopAutoplay before they
 * open their dialog.
 */
#include "battleview/hud/CombatEffectDialog.h"

#include <algorithm>
#include <set>

#include "account/Team.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectTypeAttribute.h"
#include "battle/flow/BaseMissionData.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/stage/BaseMissionVisualizer.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// Fill waits for the end of the frame after this many new cells, which spreads the cost of a long
// list. With 12 cells it waits after the 5th and the 10th.
constexpr int cellsPerFrame = 5;

std::string NameOf(EffectType type) { return Localized(CombatEffect::AttributeOf(type).nameStringID); }

// Decided by the name of the enum member, so renaming a member can add or remove its mark and
// change which effects LooksOf treats as equal.
bool IsEmpowered(EffectType type) {
  return convertToString(type, effectTypeMembers).find("Empowered") != std::string_view::npos;
}

/// Returns the visible attributes of an effect.
auto LooksOf(EffectType type) {
  return std::tuple(NameOf(type), CombatEffect::AttributeOf(type).iconPath, IsEmpowered(type));
}

}  // namespace

// --- effects ---

void CombatEffectVis::Bind(engine::Binding& bind) {
  bind("image", image_);
  bind("name", name_);
  // A template may lack the description and the mark, so SetEffect must fill them with calls that
  // accept null.
  bind("desc", desc_, engine::Need::Optional);
  bind("empowered", empowered_, engine::Need::Optional);
}

void CombatEffectVis::SetEffect(EffectType type) {
  const EffectTypeAttribute& about = CombatEffect::AttributeOf(type);
  NullSafeSetTextFromLoc(name_, about.nameStringID);
  NullSafeSetTextFromLoc(desc_, about.descStringID);
  SafeSetSpriteAsync(image_, "atlas-combat", about.iconPath, {.clearWhenLoading = true});
  SafeSetActive(empowered_, IsEmpowered(type));
}

void CombatEffectCell::Bind(engine::Binding& bind) {
  CombatEffectVis::Bind(bind);
  bind("button", button_);
}

void CombatEffectCell::OnCreated() {
  // The handler reads type_ at the tap, so it can be added before SetEffect runs. The dialog gets
  // its own copy of the type and does not depend on this cell, which Fill may destroy.
  button_->onClick.Add([this] {
    ScreenDirector::Director().PushDialogWithKey(
        "CombatEffectInfoDialog", [type = type_](CombatEffectDetailedInfo& dialog) { dialog.SetEffect(type); });
  });
}

// Hides the method of the base class, which is not virtual. A call through a CombatEffectVis
// reference would change the picture but not type_, and a tap would then describe another effect.
void CombatEffectCell::SetEffect(EffectType type) {
  type_ = type;
  CombatEffectVis::SetEffect(type);
}

void CombatEffectDetailedInfo::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("effect", effect_);
}

// --- dialog ---

void CombatEffectTab::Bind(engine::Binding& bind) {
  bind.Value("displayCategory", displayCategory);
  bind("activeTitle", activeTitle_);
  bind("inactiveTitle", inactiveTitle_);
  bind("activeContainer", activeContainer_);
  bind("inactiveContainer", inactiveContainer_);
}

void CombatEffectDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("tabs", tabs_, engine::Need::Required, 1);
  bind("cell", cell_);
}

void CombatEffectDialog::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ClearEffects();
  const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  if (!screen || !screen->GetMissionData()) return;
  // An effect found on several units, or by both loops, is still listed once because AddTo ignores
  // types it already has.
  for (const BattleEntity* unit : screen->GetMissionData()->allCharacters)
    if (!unit->Dead) AddActiveEffectsForCharacter(*unit);
  // In recorded battles, only the displayed effects are known.
  for (const TeamType team : {TeamType::Player, TeamType::Opponent})
    for (const auto& spawner : screen->SpawnersOf(team))
      if (spawner && spawner->character && !spawner->character->Dead)
        for (const EffectIcon& effect : spawner->effects) AddTo(activeEffects_, effect.type);
  show();
}

// AddTo applies this to active effects and Fill to the others, so both halves of a tab leave out
// the same types.
bool CombatEffectDialog::CanShowEffect(EffectType type) {
  return type != EffectType::GuardedSynergy && !CombatEffect::AttributeOf(type).iconPath.empty();
}

void CombatEffectDialog::AddTo(std::vector<EffectType>& effects, EffectType type) {
  if (!CanShowEffect(type) || std::ranges::count(effects, type)) return;
  // Sorts by the displayed name in the order of the current language, last name first.
  const auto comesBefore = [](EffectType a, EffectType b) {
    return Culture::Current().Compare(NameOf(a), NameOf(b)) > 0;
  };
  // Needs a list already sorted by the same rule, so effects must enter it only through AddTo. For
  // example, "Burn" goes between "Stun" and "Armor". Effects with equal names stay in the order in
  // which they were added.
  effects.insert(std::ranges::upper_bound(effects, type, comesBefore), type);
}

void CombatEffectDialog::AddActiveEffectsForCharacter(const BattleEntity& unit) {
  for (const CombatEffect* effect : unit.Effects()) AddTo(activeEffects_, effect->type);
}

std::vector<EffectType> CombatEffectDialog::EffectsOf(const BattleEntity& unit) {
  std::vector<EffectType> effects;
  for (const CombatEffect* effect : unit.Effects()) AddTo(effects, effect->type);
  return effects;
}

void CombatEffectDialog::show() {
  // A run of Fill that is still waiting for its next frame must end first, or both runs would put
  // their cells into the same containers.
  StopRoutines();
  Run(Fill());
}

engine::Routine CombatEffectDialog::Fill() {
  std::map<std::string, CombatEffectTab*> byCategory;
  for (const auto& tab : tabs_) {
    // If two tabs name the same category, the later one gets its effects.
    byCategory[tab->displayCategory] = tab.Get();
    // Removes the cells of an earlier run and hides titles and containers. The loop below shows
    // them again only where it places cells, so an empty category stays blank.
    for (const auto& part : {tab->activeContainer_, tab->inactiveContainer_}) part->DestroyChildren();
    for (const auto& part : {tab->activeTitle_, tab->inactiveTitle_, tab->activeContainer_, tab->inactiveContainer_})
      part->SetActive(false);
  }
  // Some effects differ only in their calculation and look the same here.
  std::set<decltype(LooksOf(EffectType::None))> seen;
  for (const EffectType type : activeEffects_) seen.insert(LooksOf(type));
  std::vector<EffectType> others;
  // The insertion fails for looks that are already known. This drops an inactive effect that looks
  // like an active one, and also one that looks like an earlier inactive one.
  for (const EffectType type : FromGameData<EffectTypeAttributes>()->allActiveEffects())
    if (CanShowEffect(type) && seen.insert(LooksOf(type)).second) others.push_back(type);
  // Counts across both passes, so the limit for a frame also holds where active effects end and
  // the others begin.
  int placed = 0;
  for (const bool isActive : {true, false}) {
    // A copy, because the routine pauses inside the loop and a call to
    // AddActiveEffectsForCharacter or ClearEffects in the meantime would invalidate iterators into
    // the member.
    const std::vector<EffectType> effects = isActive ? activeEffects_ : others;
    for (const EffectType type : effects) {
      const auto tab = byCategory.find(CombatEffect::AttributeOf(type).displayCategory);
      // An effect whose category has no tab in the template is skipped and does not count towards
      // the pause.
      if (tab == byCategory.end()) continue;
      const auto& container = isActive ? tab->second->activeContainer_ : tab->second->inactiveContainer_;
      CombatEffectCell& cell = cell_.Copy(container.Get());
      cell.SetEffect(type);
      cell.Object().SetActive(true);
      container->SetActive(true);
      // A title is only needed if active effects come first.
      if (isActive) {
        tab->second->activeTitle_->SetActive(true);
        tab->second->inactiveTitle_->SetActive(true);
      }
      if (++placed % cellsPerFrame == 0) co_await engine::EndOfFrame();
    }
  }
}

// --- buttons ---

/// The AI must not continue while the player reads.
static const BaseMissionData* StopAutoplay() {
  const auto* screen = BaseMissionVisualizer::GetCurrentVisualizer();
  const BaseMissionData* mission = screen ? screen->GetMissionData().get() : nullptr;
  // The message toggles, so it may only be sent while autoplay is active; otherwise it would ask
  // for autoplay to be turned on.
  if (mission && mission->autoPlayState == AutoplayState::Active) EventManager::Fire(RequestAutoplayToggleMessage());
  return mission;
}

void CombatEffectsButton::OnCreated() {
  Object().GetOrAdd<engine::Button>().onClick.Add([] {
    // The result is not needed here, since BeginScreen copes with a missing battle.
    StopAutoplay();
    ScreenDirector::Director().PushDialogWithKey("CombatEffects");
  });
}

void HeroesInfoButton::OnCreated() {
  constexpr const char* dialogKey = "CharacterSummaryDialogCombat";
  if (!engine::Templates::Has(dialogKey)) return Object().SetActive(false);
  Object().GetOrAdd<engine::Button>().onClick.Add([] {
    // Looked up at each tap, so the button can be created before there is a battle. Without one,
    // nothing opens.
    const BaseMissionData* mission = StopAutoplay();
    if (!mission) return;
    // A missing team gives an empty list. The cast to Character is unchecked, so living members of
    // both teams must be of that type.
    const auto living = [mission](TeamType side) {
      std::vector<std::shared_ptr<Character>> heroes;
      if (const auto& team = mission->getTeam(side))
        for (const auto& unit : team->getAllEntities())
          if (unit->HP() > 0) heroes.push_back(std::static_pointer_cast<Character>(unit));
      return heroes;
    };
    // Both lists are built at the tap and captured by value, so the dialog shows who was alive at
    // that moment.
    ScreenDirector::Director().PushDialogWithKey(
        dialogKey, [enemies = living(TeamType::Opponent), yours = living(TeamType::Player)](IHeroesOfBattle& dialog) {
          dialog.Setup(enemies, yours);
        });
  });
}

}  // namespace corvane
