/*
 * Shows how much each hero did in a battle as animated bars, either from a finished summary or
 * live. Init and Follow both turn their source into records, which ShowSides groups by team, sums
 * and hands to one CombatStatsTeam per side. The team's list sets up its cells through Show, and
 * each cell then moves its bars towards the new targets in OnStep. A change of statistic goes down
 * the same path through SwitchDamageType, but restarts the values from zero.
 */
#include "battleview/hud/CombatStatsController.h"

#include <algorithm>
#include <cmath>

#include "account/GlobalDataCache.h"
#include "account/Team.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/Culture.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Finds the hero of a record, or creates one from its data.
std::shared_ptr<Character> HeroOf(const QxMission_HeroDamage& record, const CombatStatsController::Heroes& overrides) {
  // The passed heroes come first, then the client's own data. The JSON of the record is only read
  // if neither knows the ID.
  for (const auto& hero : overrides)
    if (hero && hero->uniqueID == record.heroID) return hero;
  if (auto known = GlobalDataCache::getCharacterForKey(record.heroID)) return known;
  if (record.heroJson.empty()) return nullptr;
  try {
    const JsonObject json = JsonObject::Parse(record.heroJson);
    const auto name = json.Get<std::string>("heroName");
    // A passed hero may have another ID than the record, so its name is compared as well before a
    // new hero is built.
    for (const auto& hero : overrides)
      if (hero && hero->XmlName() == name) return hero;
    return Character::factoryBaseCharacterWithLevel(name, {.stars = json.Get("stars", 0),
                                                           .level = json.Get("level", 0),
                                                           .rank = json.Get("rank", 0),
                                                           .ascended = json.Get("ascended", false)});
  } catch (const std::exception& error) {
    // Unreadable data costs only this one hero: null keeps it off the list, while ShowSides still
    // counts its numbers for the team.
    Logger::Exception(error, "Cannot read a hero in the battle statistics", Logger::LocalAndRemote);
    return nullptr;
  }
}

}  // namespace

// --- heroes ---

void CombatStatsContentCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScrollViewContentCell::Bind(bind);
  bind("portraitContainer", portraitContainer_, Optional);
  bind("valueText", valueText_);
  bind("deadContainer", deadContainer_, Optional);
  // bars_ has one place for each name and is indexed by the enum value, so the values must stay
  // below the number of names. A template needs sliders only for the statistics it shows.
  for (const auto& [type, name] : battleDetailNames) bind(name, bars_[static_cast<std::size_t>(type)].slider, Optional);
}

void CombatStatsContentCell::Init(const HeroStats& stats, const Types& types, bool fromZero) {
  SetSelectable(false);
  // An unchanged hero keeps its portrait, which matters in the live view, where the data is
  // refreshed twice a second.
  if (portraitContainer_ && stats.hero && portraitContainer_->GetCharacter() != stats.hero)
    portraitContainer_->setCharacter(stats.hero);
  SafeSetActive(deadContainer_, stats.done.status == BattleStatus::DEAD);
  types_ = types;
  // The cell may have shown other statistics before, so all bars are hidden and only the requested
  // ones come back.
  for (Bar& bar : bars_) SafeSetActive(bar.slider, false);
  for (const BattleDetail::Type type : types) {
    Bar& bar = bars_[static_cast<std::size_t>(type)];
    bar.value.target = stats.done.GetLong(type);
    // The full length stands for the sum of the team, so a hero with 300 of 1200 fills a quarter
    // of the bar.
    bar.maximum.target = stats.ofItsSide->GetLong(type);
    // Only the value restarts. Without fromZero, it moves on from the number on display, so live
    // updates do not jump back.
    if (fromZero) bar.value.shown = 0;
    SafeSetActive(bar.slider, true);
    ShowBar(type);
  }
}

bool CombatStatsContentCell::Lerped::Approach(double rate, double seconds) {
  // Negative targets count as 0, which also keeps the upper bound of the clamp from falling below
  // the lower one.
  const auto end = static_cast<double>(std::max<std::int64_t>(target, 0));
  if (shown == end) return false;
  // Covers a share of the remaining distance. From 0 to 1000 with rate 5 and a step of 0.02 s, it
  // goes to 100, then 190. The minimum of 1 makes it arrive, and the clamp makes it land exactly
  // on the end, which the comparison above relies on. If the target drops below the shown value,
  // the clamp jumps straight to it.
  shown = std::clamp(shown + std::max((end - shown) * rate * seconds, 1.0), 0.0, end);
  return true;
}

void CombatStatsContentCell::OnStep() {
  const double step = engine::Driver::Current().DeltaTime();
  for (const BattleDetail::Type type : types_) {
    Bar& bar = bars_[static_cast<std::size_t>(type)];
    // Both calls must run in each step. Joined directly with ||, the maximum would stand still as
    // long as the value moves.
    const bool valueMoves = bar.value.Approach(5, step);
    const bool maximumMoves = bar.maximum.Approach(10, step);
    if (valueMoves || maximumMoves) ShowBar(type);
  }
}

void CombatStatsContentCell::ShowBar(BattleDetail::Type type) {
  const Bar& bar = bars_[static_cast<std::size_t>(type)];
  if (bar.slider) {
    // The lower limit of 1 avoids an empty range while the whole team has 0.
    bar.slider->SetRange(0, static_cast<float>(std::max(bar.maximum.shown, 1.0)));
    bar.slider->SetValue(static_cast<float>(bar.value.shown), false);
  }
  // Only the first statistic has a number. The list cannot be empty here, as both callers loop
  // over types_.
  if (type == types_.front())
    NullSafeSetText(valueText_, Culture::Current().Format("{0:N0}", {std::llrint(bar.value.shown)}));
}

// --- teams ---

void CombatStatsTeam::Bind(engine::Binding& bind) { bind.List("list", list_).Cells<CombatStatsContentCell>(this); }

void CombatStatsTeam::SwitchDamageType(CombatStatsContentCell::Types types) {
  types_ = std::move(types);
  // Show passes this flag on as fromZero. It is set only while the cells are reconfigured, so a
  // later Init with new data continues from the shown values.
  needsRefresh_ = true;
  list_->ReconfigureAllCells();
  needsRefresh_ = false;
}

// --- the dialog ---

void CombatStatsController::OnCombatStatsButtonClick(const QxMission_MissionDamageSummary& summary,
                                                     const Heroes& overrides) {
  auto& director = ScreenDirector::Director();
  if (director.IsDialogActive("CombatStats")) return;
  // Captures copies, so the dialog does not depend on how long the caller keeps the summary and
  // the heroes.
  director.PushDialogWithKey("CombatStats", [=](CombatStatsController& dialog) { dialog.Init(summary, overrides); });
}

void CombatStatsController::ToggleLiveView(const std::shared_ptr<const MissionInstance>& battle) {
  auto& director = ScreenDirector::Director();
  if (director.IsDialogActive("CombatStats_mini")) return director.PopDialog();
  director.PushDialogWithKey("CombatStats_mini", [battle](CombatStatsController& dialog) {
    using enum BattleDetail::Type;
    // DamageDone comes first and is therefore the statistic shown as a number.
    dialog.SwitchDamageType({DamageDone, EffectiveHealing, DamagePrevented});
    dialog.Run(dialog.Follow(battle));
  });
}

void CombatStatsController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.Value("showsDivider", showsDivider_, true);
  bind("teams", teams_, engine::Need::Required, 2);
  bind("types", types_, engine::Need::Optional);
  if (types_) ExpectTabs(types_, {"DamageDone", "DamageTaken", "EffectiveHealing"});
}

void CombatStatsController::OnCreated() {
  ScreenDialogController::OnCreated();
  if (!types_) return;
  types_->onSelected.Add([this](const TabButton& tab) {
    // The tab carries the name of a statistic; a tab with an unknown name changes nothing.
    if (const auto type = FindEnum(tab.tabData, battleDetailNames)) SwitchDamageType({*type});
  });
}

void CombatStatsController::Init(const QxMission_MissionDamageSummary& summary, const Heroes& overrides) {
  Records records;
  for (const QxMission_HeroDamage& record : summary.heroDamages)
    records.emplace_back(HeroOf(record, overrides), HeroDamageExtended(record));
  ShowSides(std::move(records));
}

// Takes the pointer by value, because a reference could dangle once the routine has paused. The
// copy also keeps the battle alive while the routine exists.
engine::Routine CombatStatsController::Follow(std::shared_ptr<const MissionInstance> battle) {
  while (true) {
    Records records;
    // The player's team comes first, and ShowSides keeps this order for the panels. Units without
    // an entry in the tracker are left out.
    for (const Team* team : {battle->playerTeam.get(), battle->opponentTeam.get()})
      for (const auto& unit : team ? team->getAllEntities() : std::vector<std::shared_ptr<BattleEntity>>())
        for (const BattleDetailTracker::UnitDetails& done : battle->battleDetailTracker().units())
          if (done.unit == unit.get()) records.emplace_back(std::static_pointer_cast<Character>(unit), done.details);
    ShowSides(std::move(records));
    co_await engine::Seconds(0.5);
  }
}

void CombatStatsController::ShowSides(Records records) {
  // Needed because the maps sort by ID. If team 7 appears before team 3, team 7 gets the first
  // panel.
  std::vector<std::int32_t> order;  // teams in order of appearance
  std::map<std::int32_t, std::vector<HeroStats>> sides;
  std::map<std::int32_t, std::shared_ptr<HeroDamageExtended>> sums;
  for (auto& [hero, done] : records) {
    if (!sums.contains(done.teamID)) {
      order.push_back(done.teamID);
      sums[done.teamID] = std::make_shared<HeroDamageExtended>();
    }
    // The rows share this sum while it is still growing. It is complete before the first panel is
    // set up, as that happens after the loop.
    sums[done.teamID]->Add(done);
    // Unknown heroes are not listed, but count for the sum of their team.
    if (hero) sides[done.teamID].push_back({std::move(hero), done, sums[done.teamID]});
  }
  // Teams without a panel are dropped, and panels without a team are not touched. A team made up
  // of unknown heroes gets an empty list.
  for (std::size_t i = 0; i < std::min(order.size(), teams_.size()); ++i) teams_[i]->Init(std::move(sides[order[i]]));
}

void CombatStatsController::SwitchDamageType(const CombatStatsContentCell::Types& types) {
  for (const auto& team : teams_) team->SwitchDamageType(types);
}

}  // namespace corvane
