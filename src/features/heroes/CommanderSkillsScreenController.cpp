#include "features/heroes/CommanderSkillsScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/items/ItemTexts.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "features/heroes/events.h"
#include "features/store/StorePresenter.h"
#include "foundation/Culture.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/currency.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using engine::Need;
using Skills = CommanderSkillsManager;

constexpr std::pair<std::string_view, const char*> STAT_NAME_MAP[] = {{"crit", "statname_Crit"},
                                                                      {"hp", "statname_HP"},
                                                                      {"power", "statname_Power"},
                                                                      {"armor", "statname_Armor"},
                                                                      {"critmult", "statname_Amp"},
                                                                      {"aim", "statname_Aim"},
                                                                      {"block", "statname_Dodge"},
                                                                      {"speed", "statname_Speed"},
                                                                      {"healingdone", "statname_HealingDone"},
                                                                      {"armor_power", "statname_ArmorPower"},
                                                                      {"health_critmult", "statname_HealthCritMult"},
                                                                      {"aim_block", "statname_AimBlock"},
                                                                      {"damagedone", "statname_DamageDone"}};

std::string StatName(const std::string& stat) {
  const auto* name = std::ranges::find(STAT_NAME_MAP, stat, &std::pair<std::string_view, const char*>::first);
  return name == std::end(STAT_NAME_MAP) ? stat : Localized(name->second);
}

CommanderSkillsWalletManager& Wallets() { return Services::Get<CommanderSkillsWalletManager>(); }

/// Empty until the server has sent the skills.
const Skills& Own() {
  static const Skills none;
  const Skills* own = Wallets().GetWalletForLocalPlayer();
  return own ? *own : none;
}

bool IsMax(std::int32_t level) { return !Skills::IsLevelValid(level + 1); }

bool IsUpgradable(const Skills& skills, std::string_view element, std::string_view faction, std::string_view stat) {
  return !IsMax(skills.GetSkillLevel(element, faction, stat)) && !skills.IsSkillLocked(element, faction, stat) &&
         skills.CanAffordUpgrade(element, faction, stat);
}

float BonusAt(const std::string& stat, std::int32_t level) {
  return level > 0 ? Skills::GetModForLevel(stat, level) : 0;
}

}  // namespace

void CommanderSkills_UI_StatType::Bind(engine::Binding& bind) {
  bind("image", image_);
  bind("levelText", levelText_);
  bind("statValueText", statValueText_);
  bind("lockIcon", lockIcon_, Need::Optional);
  bind("lockOverlay", lockOverlay_, Need::Optional);
  bind("frame", frame_, Need::Optional);
  bind("selectedImg", selectedImg_, Need::Optional);
  bind("maxFrame", maxFrame_, Need::Optional);
  bind("maxSelectedImg", maxSelectedImg_, Need::Optional);
  bind("badgeImg", badgeImg_, Need::Optional);
}

void CommanderSkills_UI_StatType::OnCreated() {
  image_->Object().GetOrAdd<engine::Button>().onClick.Add([this] {
    if (onClick) onClick();
  });
}

void CommanderSkills_UI_StatType::Init(std::string stat) {
  StatType = std::move(stat);
  SafeSetSpriteAsync(image_, "commander-skills", StatType);
}

void CommanderSkills_UI_StatType::SetLevel(std::int32_t level) {
  levelText_->SetText(std::to_string(std::max(level, 0)) + "/" + std::to_string(Skills::GetMaxSkillLevel()));
}

void CommanderSkills_UI_StatType::SetValue(float bonus) {
  const bool isPercentage = StatType != "speed";
  statValueText_->SetText(isPercentage ? Culture::Current().Format("+{0:0.##%}", {bonus / 100})
                                       : Culture::Current().Format("+{0}", {bonus}));
}

void CommanderSkills_UI_StatType::SetState(bool isSelected, bool isMaxLevel, bool isLocked, bool isUpgradable) {
  SafeSetActive(frame_, !isMaxLevel);
  SafeSetActive(maxFrame_, isMaxLevel);
  SafeSetActive(selectedImg_, isSelected);
  SafeSetActive(maxSelectedImg_, isSelected && isMaxLevel);
  SafeSetActive(lockIcon_, isLocked);
  SafeSetActive(lockOverlay_, isLocked);
  SafeSetActive(badgeImg_, isUpgradable);
}

void CommanderSkillsScreenController::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  bind("filterOptions", filterOptions_);
  bind("statTypesElementUI", statTypesElementUI_, Need::Required, 5);
  bind("levelBadgeIcon", levelBadgeIcon_, Need::Optional);
  bind("skillTitleLabel", skillTitleLabel_);
  bind("skillDescriptionLabel", skillDescriptionLabel_);
  bind("upgradeCurrencyDisplays", upgradeCurrencyDisplays_);
  bind("upgradeBtn", upgradeBtn_);
  bind("upgradeBtnText", upgradeBtnText_, Need::Optional);
}

void CommanderSkillsScreenController::OnCreated() {
  upgradeBtn_->onClick.Add([this] { OnUpgradeClick(); });
  for (const auto& tile : statTypesElementUI_) tile->onClick = [this, tile] { SelectStat(tile->StatType); };
  Listen<CommanderSkillsChanged>([this](const auto&) { SelectStat(selectedStat_); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowTiles(); });  // more lessons may be affordable
  filterOptions_->onSelected.Add([this](const TabButton& tab) {
    const bool isElement = std::ranges::find(Skills::ELEMENTS, tab.tabData) != std::end(Skills::ELEMENTS);
    element_ = isElement ? tab.tabData : "";
    faction_ = isElement ? "" : tab.tabData;
    Refresh();
  });
}

void CommanderSkillsScreenController::BeginScreen() {
  Refresh();
  if (!Wallets().GetWalletForLocalPlayer())
    Wallets().RequestSkillWalletForKesplayer(LocalPlayer().KesplayerGukey(), Bound(this, [this](const Skills* own) {
                                               if (own) Refresh();
                                             }));
}

void CommanderSkillsScreenController::Refresh() {
  const std::vector<std::string> stats = Skills::GetStatsForElementAndFaction(element_, faction_);
  for (std::size_t i = 0; i < statTypesElementUI_.size(); ++i) {
    SafeSetActive(statTypesElementUI_[i], i < stats.size());
    if (i < stats.size()) statTypesElementUI_[i]->Init(stats[i]);
  }
  std::string mark = element_ + faction_;
  if (!mark.empty() && mark[0] >= 'a' && mark[0] <= 'z') mark[0] = static_cast<char>(mark[0] - 'a' + 'A');
  SafeSetSpriteAsync(levelBadgeIcon_, "shared-dynamic", "icon" + mark);
  SelectStat(stats.empty() ? "" : stats.front());
}

void CommanderSkillsScreenController::SelectStat(const std::string& stat) {
  selectedStat_ = stat;
  ShowTiles();
  ShowSelected();
}

void CommanderSkillsScreenController::ShowTiles() {
  const Skills& own = Own();
  for (const auto& tile : statTypesElementUI_) {
    const std::string& stat = tile->StatType;
    if (stat.empty()) continue;
    const std::int32_t level = own.GetSkillLevel(element_, faction_, stat);
    tile->SetLevel(level);
    tile->SetValue(BonusAt(stat, level));
    tile->SetState(EqualsIgnoringCase(stat, selectedStat_), IsMax(level), own.IsSkillLocked(element_, faction_, stat),
                   IsUpgradable(own, element_, faction_, stat));
  }
}

std::string CommanderSkillsScreenController::TabName() const {
  if (faction_.empty())
    return Character::GetLocalizedElementName(FindEnum(element_, elementNames).value_or(ElementType::None));
  return Localized("faction_" + faction_);
}

void CommanderSkillsScreenController::ShowSelected() {
  const bool isAny = !selectedStat_.empty();
  for (const auto& label : {skillTitleLabel_, skillDescriptionLabel_}) SafeSetActive(label, isAny);
  SafeSetActive(upgradeBtn_, isAny);
  if (!isAny) return ShowMaterials(upgradeCurrencyDisplays_, {});

  const std::string tab = TabName(), name = StatName(selectedStat_);
  const std::int32_t level = Own().GetSkillLevel(element_, faction_, selectedStat_);
  const float bonus = BonusAt(selectedStat_, level);
  const std::string kind = selectedStat_ == "speed" ? "commander_skill_speed_stat" : "commander_skill_stat";
  std::string key = "commander_skill_description_" + selectedStat_;
  std::ranges::replace(key, '|', '_');
  std::string description = Localized(key) + "\n\n";
  std::string button = Localized("barracks_info_ascendUpgradeBtn");
  std::vector<QxCurrency_Pair> materials;
  const bool isLocked = Own().IsSkillLocked(element_, faction_, selectedStat_);
  if (IsMax(level)) {
    button = Localized("equipment_inventory_max_lvl");
    description += Localized(kind + "_max", {tab, name, bonus});
  } else {
    description += Localized(kind, {tab, name, bonus, BonusAt(selectedStat_, level + 1)});
    if (isLocked) {
      const Row needed = GameData::Current().commanderSkillsRequirements[selectedStat_];
      description += "\n\n" + Localized("commander_skill_locked_description",
                                        {StatName(needed.GetOr("statReq", "")), needed.GetOr("statReqLvl", 0)});
    }
    for (const QxCurrency_Pair& price : Skills::GetUpgradeCostForLevel(level + 1, faction_.empty()))
      if (price.currencyKey == "soft_currency")
        button += ' ' + CurrencySprite(price.currencyKey) + Culture::Current().Format("{0:N0}", {price.currencyAmount});
      else
        materials.push_back(price);
  }
  skillTitleLabel_->SetText(Localized("commander_skill_name", {tab, name}));
  skillDescriptionLabel_->SetText(description);
  NullSafeSetText(upgradeBtnText_, button);
  upgradeBtn_->SetInteractable(!IsMax(level) && !isLocked);
  ShowMaterials(upgradeCurrencyDisplays_, materials);
}

void CommanderSkillsScreenController::OnUpgradeClick() {
  const std::int32_t level = Own().GetSkillLevel(element_, faction_, selectedStat_);
  for (const QxCurrency_Pair& price : Skills::GetUpgradeCostForLevel(level + 1, faction_.empty())) {
    if (LocalPlayer().currency.getCurrency(price.currencyKey) >= price.currencyAmount) continue;
    if (HasContextualOfferForCurrency(price.currencyKey)) {
      PresentStoreContextualDialogForCurrencyID(price.currencyKey);
      return;
    }
    const std::string currency = Localized(GameData::Current().currencyData[price.currencyKey].TitlePluralKey);
    return TellPlayer("commander_skills_insufficient_currency_title",
                      Localized("commander_skills_insufficient_currency_message", {currency}));
  }
  QxCommanderSkills_Requirement requirement;
  requirement.element = element_;
  requirement.faction = faction_;
  Wallets().RequestSkillUpgrade(selectedStat_, requirement);
}

void CommanderSkillsCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("elements", elements_);
  bind.Value("factions", factions_);
}

std::int32_t CommanderSkillsCountControl::GetCount() {
  const Skills* own = Wallets().GetWalletForLocalPlayer();
  if (!own) return 0;
  const auto hasAny = [own](std::string_view element, std::string_view faction) {
    return std::ranges::any_of(Skills::GetStatsForElementAndFaction(element, faction),
                               [&](const std::string& stat) { return IsUpgradable(*own, element, faction, stat); });
  };
  return static_cast<std::int32_t>(
      std::ranges::count_if(elements_, [&](const auto& element) { return hasAny(element, ""); }) +
      std::ranges::count_if(factions_, [&](const auto& faction) { return hasAny("", faction); }));
}

}  // namespace corvane
