#include "features/summon/HeroVaultScheduleDialog.h"

#include "battle/units/Character.h"
#include "engine/ui/Text.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "gamedata/Timespans.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {
namespace {

/// Longer periods count as permanent.
constexpr TimeSpan MAX_ENDS_IN_TIME = TimeSpan::FromDays(14);

}  // namespace

void HeroVaultScheduleCell::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("MythicHeroes", mythicHeroes_, Optional);
  bind("LegendaryHeroes", legendaryHeroes_, Optional);
  bind("EpicHeroes", epicHeroes_, Optional);
  bind("Title", title_);
  bind("TimeLeft", timeLeft_);
}

void HeroVaultScheduleCell::OnCreated() {
  for (const Portraits* portraits : {&mythicHeroes_, &legendaryHeroes_, &epicHeroes_}) Show(*portraits, {}, 0);
}

void HeroVaultScheduleCell::Setup(DateTime timeFrame, const std::string& title, std::function<void()> onOver) {
  NullSafeSetText(title_, title);
  const GameData& data = GameData::Current();
  const auto* periods = data.dynamicLootTableData.Find("hero_vault_dynamic_nat3_table");
  if (!periods) return;
  for (const DynamicLootTableData& period : *periods) {
    if (!IsTimeWithinTimespan(timeFrame, period.Timespan)) continue;
    if (const auto times = GetTimeSpanData(period.Timespan, timeFrame))
      ShowTime(times->start, times->end, std::move(onOver));
    const auto* heroes = data.heroGroups.Find(period.HeroGroupDisplay);
    if (!heroes) return;
    Show(mythicHeroes_, *heroes, 5);
    Show(legendaryHeroes_, *heroes, 4);
    return Show(epicHeroes_, *heroes, 3);
  }
}

void HeroVaultScheduleCell::ShowTime(DateTime start, DateTime end, std::function<void()> onOver) {
  const DateTime now = ClientTime::CurrentTime();
  auto& timer = Object().GetOrAdd<UpdatingTimerText>();
  if (start > now) return timer.Init(timeLeft_, start, "hero_vault_starts");
  if (end <= now || end - now > MAX_ENDS_IN_TIME) return NullSafeSetText(timeLeft_, "");
  timer.Init(timeLeft_, end, "hero_vault_ends", std::move(onOver));
}

void HeroVaultScheduleCell::Show(const Portraits& portraits, const std::vector<std::string>& heroes,
                                 std::int32_t natStars) {
  auto portrait = portraits.begin();
  for (const std::string& key : heroes) {
    if (portrait == portraits.end()) return;
    const HeroData* kind = GameData::Current().heroData.Find(key);  // null for ascended forms
    if (!kind || kind->natStars != natStars) continue;
    (*portrait)->setCharacter(Character::FromHeroKey(key));
    SafeSetActive(*portrait++, true);
  }
  for (; portrait != portraits.end(); ++portrait) SafeSetActive(*portrait, false);
}

void HeroVaultScheduleDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("currentWeek", currentWeek_);
  bind("nextWeek", nextWeek_, engine::Need::Optional);
  bind.Value("showNextWeek", showNextWeek_);
}

void HeroVaultScheduleDialog::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ShowWeeks();
}

void HeroVaultScheduleDialog::ShowWeeks() {
  const DateTime now = ClientTime::CurrentTime();
  currentWeek_->Setup(now, Localized("hero_vault_this_week"), [this] { ShowWeeks(); });
  SafeSetActive(nextWeek_, showNextWeek_);
  if (nextWeek_ && showNextWeek_) nextWeek_->Setup(now + TimeSpan::FromDays(7), Localized("hero_vault_next_week"));
}

}  // namespace corvane
