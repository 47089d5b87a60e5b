#include "battleview/hud/AdvancedStatsController.h"

#include <cmath>

#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::pair<StatPart::Source, const char*> sourceNames[] = {
    {StatPart::Source::Base, "base"},
    {StatPart::Source::Artifact, "artifact"},
    {StatPart::Source::HeroRank, "herorank"},
    {StatPart::Source::StatAscension, "statascension"},
    {StatPart::Source::CommanderSkill, "commanderskill"},
    {StatPart::Source::EquipmentBonus, "equipmentbonus"},
    {StatPart::Source::EnhancementBonus, "enhancementbonus"},
    {StatPart::Source::PassiveAbility, "passiveability"},
    {StatPart::Source::CombatEffect, "combateffect"}};

constexpr const char* total = "total";

bool HasOwnStrength(StatType stat) {
  return stat != StatType::RankAdvantageDamage && stat != StatType::RankAdvantageDamageReduction;
}

/// Rounds to the displayed precision, halves away from 0.
double Rounded(double value, StatType stat) {
  const double steps = stat == StatType::Speed ? 10 : 1;
  return std::round(value * steps) / steps;
}

std::string AmountText(StatType stat, const AdvancedStatsController::Line& line) {
  std::string key = isStatPercentage(stat) ? "advancedstats_stat_amt_percent" : "advancedstats_stat_amt_flat";
  if (line.source == total || line.source == "base") key += "_" + line.source;
  if (line.amount < 0) key += "_negative";
  return Localized(key, {line.amount});
}

}  // namespace

std::vector<AdvancedStatsController::Line> AdvancedStatsController::Explain(const Character& hero, StatType stat) {
  std::vector<StatPart> parts = hero.ExplainStat(stat);
  float whole = hero.getStatValue(stat);
  const double shared = whole;  // multipliers apply to this part
  if (stat == StatType::CritBonus || stat == StatType::HealingCritBonus) {
    // These add to the general critical chance.
    const std::vector<StatPart> crit = hero.ExplainStat(StatType::Crit);
    parts.insert(parts.end(), crit.begin(), crit.end());
    whole += hero.getStatValue(StatType::Crit);
  }
  const double unit = isStatPercentage(stat) ? 100 : 1;
  const float notCounted = stat == StatType::Amp ? 1 : 0;  // 1.5 is shown as 50% more
  std::vector<Line> lines;
  for (const auto& [source, name] : sourceNames) {
    float value = 0, mult = 0;
    for (const StatPart& part : parts)
      if (part.source == source) value += part.value, mult += part.mult;
    const bool isBase = source == StatPart::Source::Base;
    if (isBase) value -= notCounted;
    const double amount = Rounded(value * unit, stat) + Rounded(shared * mult * unit, stat);
    if (isBase ? HasOwnStrength(stat) : amount != 0) lines.push_back({name, amount});
  }
  lines.push_back({total, Rounded((whole - notCounted) * unit, stat)});
  return lines;
}

// --- sources ---

void AdvancedStatsContentCellStat::Bind(engine::Binding& bind) {
  bind("desc", desc_);
  bind("amt", amt_);
}

void AdvancedStatsContentCellStat::Init(const std::string& desc, const std::string& amt) {
  NullSafeSetText(desc_, desc);
  NullSafeSetText(amt_, amt);
}

// --- stats ---

void AdvancedStatsContentCell::Bind(engine::Binding& bind) {
  bind("title", title_);
  bind("total", total_);
  bind("lines", lines_);
  bind("line", line_);
}

bool AdvancedStatsContentCell::Init(StatType stat, const Character& hero) {
  NullSafeSetTextFromLoc(title_, "statname_" + std::string(convertToString(stat, statTypeMembers)));
  bool givesAnything = false;
  for (const AdvancedStatsController::Line& line : AdvancedStatsController::Explain(hero, stat)) {
    givesAnything |= line.amount != 0;
    if (line.source == total) {
      NullSafeSetTextFromLoc(total_, "advancedstats_stat_total", {AmountText(stat, line)});
      continue;
    }
    AdvancedStatsContentCellStat& shown = line_.Copy(lines_.Get());
    shown.Object().SetActive(true);
    shown.Init(Localized("advancedstats_stat_label_" + line.source), AmountText(stat, line));
  }
  return givesAnything;
}

// --- dialog ---

void StatTypePanel::Bind(engine::Binding& bind) {
  bind.Value("statTypes", statTypes);
  bind.Value("showIfBlank", showIfBlank);
}

void AdvancedStatsController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("title", title_);
  bind("panels", panels_, engine::Need::Required, 1);
  bind("cell", cell_);
}

void AdvancedStatsController::OnCreated() {
  ScreenDialogController::OnCreated();
  Listen<CharacterRosterChangeMessage>([this](const auto& change) {
    if (change.hero && change.hero.get() == hero_) Init(*change.hero);
  });
}

void AdvancedStatsController::Init(const Character& hero) {
  hero_ = &hero;
  NullSafeSetTextFromLoc(title_, "advancedstats_title", {hero.LocalizedName()});
  for (const auto& panel : panels_) {
    panel->Object().DestroyChildren();
    for (const std::string& name : panel->statTypes) {
      AdvancedStatsContentCell& cell = cell_.Copy(&panel->Object());
      const bool says = cell.Init(convertToEnum(name, statTypeMembers), hero);
      cell.Object().SetActive(says || panel->showIfBlank);
    }
  }
}

}  // namespace corvane
