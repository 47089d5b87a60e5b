#include "features/summon/HeroShardsDialogController.h"

#include <algorithm>

#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/lists/TabButtonGroup.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char* schedule = "HeroReuseSchedule";

std::string CategoryOf(const Shards& shards) {
  const CurrencyData* currency = GameData::Current().currencyData.Find(shards.currency);
  if (currency && !currency->DisplayCategory.empty()) return LowerCase(currency->DisplayCategory);
  const auto isOf = [&](const char* event) { return shards.currency.find(event) != std::string::npos; };
  return isOf("hero_event") || isOf("hero_vault") ? "hero_event" : "";
}

}  // namespace

void HeroShardsContentCell::Bind(engine::Binding& bind) {
  ShardsContentCell::Bind(bind);
  bind("helpButton", helpButton_, engine::Need::Optional);
}

void HeroShardsContentCell::OnCreated() {
  ShardsContentCell::OnCreated();
  if (helpButton_) helpButton_->onClick.Add([] { ShowHeroVaultSchedule(); });
}

void HeroShardsContentCell::Show(const Shards& shards, IShardsDialog::OnSelected callback) {
  SetData(shards, QxItem_InventoryType::Hero, std::move(callback));
  SafeSetActive(helpButton_, shards.currency.starts_with("shard_hero_vault") && engine::Templates::Has(schedule));
}

void HeroShardsContentCell::ShowHeroVaultSchedule() { ScreenDirector::Director().PushDialogWithKey(schedule); }

void HeroShardsDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ShardsDialogController::Bind(bind);
  bind("TabGroup", tabGroup_);
  ExpectTabs(tabGroup_, {tabs_[0].name, tabs_[1].name, tabs_[2].name});
  for (TabInfo& tab : tabs_) {
    bind(std::string(tab.name) + "Badge", tab.badgeRoot, Optional);
    bind(std::string(tab.name) + "BadgeText", tab.badgeText, Optional);
  }
  bind.List("scrollViewContentController", scrollView_).Cells<HeroShardsContentCell>(this);
}

void HeroShardsDialogController::OnCreated() {
  ShardsDialogController::OnCreated();
  tabGroup_->onSelected.Add([this](const TabButton& tab) { OnTabSelected(tab.tabData); });
}

void HeroShardsDialogController::ShowShards() {
  shardsByCategory_.clear();
  for (const Shards& shards : HeldShards("shard_", true)) {
    shardsByCategory_["all"].push_back(shards);
    if (shards.Suffice()) shardsByCategory_["ready"].push_back(shards);
    shardsByCategory_[CategoryOf(shards)].push_back(shards);
  }
  const auto sort = [](const Shards& shards) { return GameData::Current().currencyData[shards.currency].Sort; };
  for (auto& [category, all] : shardsByCategory_)
    std::ranges::stable_sort(all, std::greater(),
                             [&](const Shards& shards) { return std::pair(shards.Suffice(), sort(shards)); });
  for (const TabInfo& tab : tabs_) ShowTab(tab);
  RefreshItems(*scrollView_, shardsByCategory_[currentTab_]);
}

void HeroShardsDialogController::ShowTab(const TabInfo& tab) {
  const auto& shards = shardsByCategory_[tab.name];
  const auto summonable = std::ranges::count_if(shards, &Shards::Suffice);
  if (currentTab_.empty() && !shards.empty()) currentTab_ = tab.name;
  SafeSetActive(tab.badgeRoot, summonable > 0);
  NullSafeSetTextFromLoc(tab.badgeText, "label_number", {summonable});
  for (const auto& button : tabGroup_->tabButtonList) {
    if (button->tabData != tab.name) continue;
    button->Object().SetActive(!shards.empty() || button->tabData != "ready");
    button->SetInteractable(!shards.empty());
  }
  tabGroup_->RefreshVisualState();
}

void HeroShardsDialogController::OnTabSelected(const std::string& category) {
  if (category == currentTab_) return;
  currentTab_ = category;
  ShowItems(*scrollView_, shardsByCategory_[category]);
}

void HeroShardsDialogController::Show(HeroShardsContentCell& cell, const Shards& shards) {
  cell.Show(shards, TellSelected());
}

}  // namespace corvane
