/*
 * Shows one hero's kind, growth and stats, and for the player's own heroes the switches and
 * buttons that act on them. SetHero stores the hero and RefreshDisplay redraws all of it, also
 * after roster and equipment events. The hero shown can be a copy, so actions and switches first
 * look up the player's own hero by its unique ID. A switch changes the hero only once the server
 * has agreed, and ShowSwitches then sets the switches from the hero's state.
 */
#include "features/heroes/HeroInfoControl.h"

#include <algorithm>
#include <cmath>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterFilter.h"
#include "battle/units/HeroTables.h"
#include "battleview/hud/AdvancedStatsController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/equipment/events.h"
#include "features/heroes/BarracksPanels.h"
#include "features/heroes/RankHelpDialog.h"
#include "features/heroes/events.h"
#include "foundation/EnumTable.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "gamedata/HeroLookups.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/quest.h"
#include "ui/controls/LabeledSprite.h"
#include "ui/controls/QxSliderExtensions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/ToolTipXController.h"

namespace corvane {
namespace {

constexpr const char* icons = "shared-dynamic";

std::string IconOf(std::string_view name) { return "icon" + std::string(name); }

/// Adds a tooltip for a long press, since most controls here are icons without a label.
template <class Control>
void Explain(const engine::Ref<Control>& control, const std::string& key) {
  // One key gives both texts: "heroinfo_lock" is the title and "heroinfo_lock_desc" the
  // explanation. Controls that the layout leaves out are skipped.
  if (!control) return;
  control->Object().template GetOrAdd<LongPressEventTrigger>();
  control->Object().template GetOrAdd<ToolTipXControllerLongPress>().Request(Localized(key), Localized(key + "_desc"));
}

}  // namespace

void HeroInfoControl::Bind(engine::Binding& bind) {
  using enum engine::Need;
  // Each control is optional, so layouts can show just a part. The Show methods therefore test a
  // control or use helpers that accept an empty one; new code here has to do the same.
  bind("starsWidget", starsWidget_, Optional);
  bind("starsWidget2", starsWidget2_, Optional);
  bind("levelText", levelText_, Optional);
  bind("characterNameText", characterNameText_, Optional);
  bind("characterClassText", characterClassText_, Optional);
  bind("labeledSprites", labeledSprites_, Optional);
  bind("elementRoleQualityFactionParent", elementRoleQualityFactionParent_, Optional);
  bind("rankXPGroup", rankXPGroup_, Optional);
  bind("rankXPSlider", rankXPSlider_, Optional);
  bind("rankXPSliderText", rankXPSliderText_, Optional);
  bind("xpSlider", xpSlider_, Optional);
  bind("xpSliderText", xpSliderText_, Optional);
  bind("factorImage", factorImage_, Optional);
  bind("hpText", hpText_, Optional);
  bind("powerText", powerText_, Optional);
  bind("armorText", armorText_, Optional);
  bind("speedText", speedText_, Optional);
  bind("criticalText", criticalText_, Optional);
  bind("healingCriticalText", healingCriticalText_, Optional);
  bind("ampText", ampText_, Optional);
  bind("aimText", aimText_, Optional);
  bind("dodgeText", dodgeText_, Optional);
  bind("powerUpButton", powerUpButton_, Optional);
  bind("lockedToggle", lockedToggle_, Optional);
  bind("lockedToggleText", lockedToggleText_, Optional);
  bind("disableCommanderSkillsToggle", disableCommanderSkillsToggle_, Optional);
  bind("advancedStatsButton", advancedStatsButton_, Optional);
  bind("rankHelpButton", rankHelpButton_, Optional);
  bind.Value("triggerRankXPTutorial", triggerRankXPTutorial_);
}

void HeroInfoControl::OnCreated() {
  Explain(lockedToggle_, "heroinfo_lock");
  Explain(disableCommanderSkillsToggle_, "heroinfo_without_skills");
  Explain(advancedStatsButton_, "heroinfo_advanced_stats");
  Explain(rankHelpButton_, "heroinfo_ranks");
  if (powerUpButton_) powerUpButton_->onClick.Add([this] { OnPowerUpClicked(); });
  if (lockedToggle_) lockedToggle_->onChanged.Add([this](bool) { OnLockToggled(); });
  if (disableCommanderSkillsToggle_)
    disableCommanderSkillsToggle_->onChanged.Add([this](bool) { OnDisabledCommanderSkillsToggled(); });
  if (advancedStatsButton_)
    advancedStatsButton_->onClick.Add([this] {
      // currentHero_ is read at the time of the click. The inner lambda holds its own shared
      // pointer, so the dialog gets this hero even if the control moves on to another.
      if (!currentHero_) return;
      ScreenDirector::Director().PushDialogWithKey(
          AdvancedStatsController::SCREEN_KEY,
          [hero = currentHero_](AdvancedStatsController& dialog) { dialog.Init(*hero); });
    });
  if (rankHelpButton_)
    rankHelpButton_->onClick.Add([this] {
      if (!currentHero_) return;
      ScreenDirector::Director().PushDialogWithKey(
          "RankHelp", [hero = currentHero_](RankHelpDialog& dialog) { dialog.SetHero(*hero); });
    });
  Listen<CharacterRosterChangeMessage>([this](const CharacterRosterChangeMessage& change) {
    // A message without a hero refreshes whatever is shown. Otherwise the objects themselves are
    // compared, so a change to the player's hero does not refresh a control that shows a copy of
    // it.
    if (!change.hero || change.hero == currentHero_) RefreshDisplay();  // the hero may be gone
  });
  Listen<RefreshEquipmentScreenEvent>([this](const auto&) { RefreshDisplay(); });
}

void HeroInfoControl::SetHero(std::shared_ptr<Character> hero) {
  currentHero_ = std::move(hero);
  RefreshDisplay();
}

void HeroInfoControl::RefreshDisplay() {
  // Setting a null hero leaves the last texts in place and makes the buttons for stats, ranks and
  // fusion do nothing.
  if (!currentHero_) return;
  ShowKind();
  ShowGrowth();
  ShowStats();
  ShowControls();
}

void HeroInfoControl::ShowKind() {
  const Character& hero = *currentHero_;
  const auto element = convertToString(hero.Element, elementNames);
  // Heroes that cannot fight get none of the labels for element, role, quality and faction.
  const bool fights = hero.IsUsableInCombat();
  SafeSetActive(elementRoleQualityFactionParent_, fights);
  // The alias set in the layout picks the content. A sprite with any other alias is made visible
  // but otherwise left alone.
  for (const auto& shown : labeledSprites_) {
    shown->Object().SetActive(fights);
    if (!fights) continue;
    if (shown->alias == "Element") {
      shown->Set("", "element_" + std::string(element), icons, IconOf(element));
    } else if (shown->alias == "Role") {
      shown->Set("", "", icons, IconOf(hero.EntitySubType));
      shown->SetLabel(Localized("heroinfo_type_subtype", {hero.heroTypeStr(), hero.heroSubTypeStr()}));
    } else if (shown->alias == "Faction") {
      // Hides the sprite again for a hero without a faction, after the start of the loop has made
      // it visible.
      shown->Object().SetActive(hero.Faction != FactionType::None);
      if (hero.Faction == FactionType::None) continue;
      const auto faction = convertToString(hero.Faction, factionNames);
      shown->Set("", "faction_" + std::string(faction), icons, IconOf(faction));
    } else if (shown->alias == "Quality") {
      // 5 natural stars give the keys "heroinfo_quality_5_mini" and "heroinfo_quality_5".
      const std::string quality = "heroinfo_quality_" + std::to_string(hero.NaturalStars);
      shown->Set(quality + "_mini", quality);
    }
  }
  SafeSetSpriteAsync(factorImage_, icons, IconOf(element),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  NullSafeSetText(characterNameText_, hero.LocalizedName());
  const std::string className = hero.localizedClassName();
  SafeSetActive(characterClassText_, !className.empty());
  NullSafeSetTextFromLoc(characterClassText_, "heroinfo_class", {className});
  // The casts give both pointers one common type for the list. Either can be null.
  for (StarWidget* stars :
       {static_cast<StarWidget*>(starsWidget_.Get()), static_cast<StarWidget*>(starsWidget2_.Get())})
    if (stars) stars->SetEntity(hero);
}

void HeroInfoControl::ShowGrowth() {
  const Character& hero = *currentHero_;
  const std::int32_t level = hero.Level();
  NullSafeSetTextFromLoc(levelText_, "heroinfo_level", {level});
  // There is no next level to measure against, so the bar is simply full.
  if (hero.IsMaxLevel()) {
    NullSafeSetTextFromLoc(xpSliderText_, "heroinfo_xp_max");
    SafeSetValue(xpSlider_, 1);
  } else {
    const auto tables = FromGameData<HeroTables>();
    // XP counts from the very start, while the bar covers the current level only. If this level
    // begins at 1000 and the next at 1500, a hero with 1200 shows 200 of 500 and a bar at 0.4.
    const std::int64_t begin = tables->xpRequiredForLevelAtStars(level, hero.Stars);
    const std::int64_t length = tables->xpRequiredForLevelAtStars(level + 1, hero.Stars) - begin;
    NullSafeSetTextFromLoc(xpSliderText_, "heroinfo_xp", {hero.XP - begin, length});
    // A level of no length gives an empty bar instead of a division by zero.
    SafeSetValue(xpSlider_, length > 0 ? static_cast<float>(hero.XP - begin) / static_cast<float>(length) : 0);
  }

  SafeSetActive(rankXPGroup_, hero.IsMaxLevel() && hero.isMaxStar() && RANK_XP_AVAILABLE());
  // Without the slider its text is not filled either, and no tutorial signal is sent. Heroes whose
  // rank is locked or has no stats also stop here.
  if (!rankXPSlider_ || !hero.isRankUnlocked() || !FindRankStats(hero.NaturalStars, hero.Rank)) return;
  // Sent on each refresh that gets this far, and only for the player's own heroes in layouts that
  // ask for it.
  if (triggerRankXPTutorial_ && !hero.NotOwnedByLocalPlayer())
    EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnCodeSignal, "seerankxpbar"));
  const std::int64_t most = hero.GetMaxRankXPForRank();
  SafeSetValue(rankXPSlider_, most > 0 ? static_cast<float>(hero.RankXP) / static_cast<float>(most) : 0);
  NullSafeSetTextFromLoc(rankXPSliderText_, "slider_default", {hero.RankXP, most});
}

void HeroInfoControl::ShowStats() {
  using enum StatType;
  const auto value = [this](StatType stat) { return currentHero_->getStatValue(stat); };
  const auto whole = [&](const auto& label, StatType stat) {
    // Rounded down, so 1234.9 shows as 1234 and a stat never looks higher than it is.
    NullSafeSetTextFromLoc(label, "heroinfo_stat_base_value", {std::floor(double{value(stat)})});
  };
  const auto percent = [](const auto& label, float part) {
    // The value stays a fraction here and is not multiplied by 100.
    NullSafeSetTextFromLoc(label, "heroinfo_stat_percent_base_value", {part});
  };
  whole(hpText_, HP);
  whole(powerText_, Power);
  whole(armorText_, Armor);
  NullSafeSetTextFromLoc(speedText_, "heroinfo_stat_speed_value", {value(Speed)});
  // Both critical values share the base Crit and differ in the bonus added: a Crit of 0.25 with a
  // bonus of 0.1 gives 0.35.
  percent(healingCriticalText_, value(Crit) + value(HealingCritBonus));
  percent(criticalText_, value(Crit) + value(CritBonus));
  // Amp is a factor in which 1 means no change, so 1.2 is shown as a gain of 0.2.
  percent(ampText_, value(Amp) - 1);
  percent(aimText_, value(Aim));
  percent(dodgeText_, value(Dodge));
}

// --- controls of the player's own heroes ---

void HeroInfoControl::ShowControls() {
  const Character& hero = *currentHero_;
  // Found by ID, so a copy of one of the player's heroes shows the switches as well.
  const bool isOwn = LocalPlayer().FindAnyHero(hero.uniqueID) != nullptr;
  SafeSetActive(powerUpButton_, IsHeroUsableAsFusionTarget(hero) && CanOpenScreenFor(hero, "Fusion"));
  SafeSetActive(lockedToggle_, isOwn);
  SafeSetActive(lockedToggleText_, isOwn);
  SafeSetActive(disableCommanderSkillsToggle_, isOwn);
  // Does not depend on who owns the hero. Materials have no rank help, and the lowest number of
  // natural stars is 3 unless the game data sets another.
  SafeSetActive(rankHelpButton_, hero.EntityType != HeroType::material &&
                                     hero.NaturalStars >= GameData::Current().gameDefs.GetOr("min_rank_natstars", 3));
  ShowSwitches();
}

void HeroInfoControl::ShowSwitches() {
  // Reads the player's own hero, because a copy can hold an outdated state. For heroes of others
  // there is nothing to set, and ShowControls has hidden the switches.
  const auto hero = LocalPlayer().FindAnyHero(currentHero_->uniqueID);
  if (!hero) return;
  const auto show = [](const engine::Ref<engine::Toggle>& toggle, bool on) {
    if (!toggle) return;
    // Ends the lock that Change puts on a switch while it waits for the server.
    toggle->SetInteractable(true);
    // The switch now matches the hero, and Change ignores a switch that does, so setting it here
    // cannot start a request.
    toggle->SetOn(on, false);
  };
  show(lockedToggle_, hero->IsLocked);
  show(disableCommanderSkillsToggle_, hero->CommanderSkillDisabled);
}

void HeroInfoControl::OnPowerUpClicked() {
  // The hero shown can be a copy, such as a unit of a battle.
  const auto own = currentHero_ ? LocalPlayer().getHeroByID(currentHero_->uniqueID) : nullptr;
  if (!own) return;
  ScreenDirector& director = ScreenDirector::Director();
  // Holds the player's own hero rather than the one shown, and announces it in the same way
  // whether the screen is replaced or pushed.
  const auto begin = [own] { EventManager::Fire(ShowFusionMessage(own)); };
  // With no current screen the key is empty, so "Fusion" is pushed.
  const std::string current = director.CurrentScreen() ? director.CurrentScreen()->ScreenKey() : std::string();
  // "Fusion" has its own list of heroes, so it replaces the barracks or another "Fusion" screen.
  if (current == "Barracks" || current == "Fusion")
    director.ReplaceCurrentScreenWithKey("Fusion", begin);
  else
    director.PushScreenWithKey("Fusion", begin);
}

void HeroInfoControl::OnLockToggled() {
  Change(lockedToggle_, &Character::IsLocked, &QxHero_LockHeroRequest::isLocked);
}

void HeroInfoControl::OnDisabledCommanderSkillsToggled() {
  Change(disableCommanderSkillsToggle_, &Character::CommanderSkillDisabled,
         &QxHero_DisableCommanderSkillRequest::isDisabled);
}

// Shared by both switches: `state` is the flag of the hero and `wanted` the matching field of the
// request. The template is defined in this source file, so only code here can use it with new
// request types.
template <class Request>
void HeroInfoControl::Change(const engine::Ref<engine::Toggle>& toggle, bool Character::*state, bool Request::*wanted) {
  const auto hero = currentHero_ ? LocalPlayer().FindAnyHero(currentHero_->uniqueID) : nullptr;
  const bool on = toggle->IsOn();
  // Stops when the hero already has the wanted state, which is also the case when ShowSwitches has
  // just set the switch.
  if (!hero || (*hero).*state == on) return;
  // Blocks a second tap until the answer arrives. The request puts no shield over the screen, so
  // the other controls stay usable.
  toggle->SetInteractable(false);
  Request request;
  request.heroID = hero->uniqueID;
  request.*wanted = on;
  CommsManager::Instance().Request(
      std::move(request), {.shield = TapShieldType::None},
      Bound(this, [this, hero, state, on](ResponseResult, typename Request::Response* response) {
        // A missing answer counts as a refusal. When locking is refused, IsLocked is still false
        // and ShowSwitches turns the switch off again. The captured hero is the one changed, even
        // if another is shown by then.
        if (response && response->success) (*hero).*state = on;
        ShowSwitches();  // also reverts the switch if the server refused
      }));
}

}  // namespace corvane
