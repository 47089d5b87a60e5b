#include "features/equipment/AutoUpgrade.h"

#include <algorithm>
#include <unordered_map>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/items/Equipment.h"
#include "account/items/ItemTexts.h"
#include "account/items/Jewel.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/equipment/Proposals.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/Definitions.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

/// Returns the cheapest next upgrade in each currency.
std::vector<std::pair<std::string, std::int64_t>> CheapestUpgrades(const Character& hero) {
  std::vector<std::pair<std::string, std::int64_t>> prices;
  const auto add = [&prices](const auto& item) {
    const std::int64_t price = item.IsMaxLevel() ? 0 : item.GetUpgradePrice();
    if (price < 1) return;
    const std::string currency(item.GetUpgradeCurrency());
    const auto known = std::ranges::find(prices, currency, &std::pair<std::string, std::int64_t>::first);
    if (known == prices.end())
      prices.emplace_back(currency, price);
    else
      known->second = std::min(known->second, price);
  };
  for (const auto& piece : hero.GetEquipment()) {
    if (!piece) continue;
    add(*piece);
    for (const auto& socket : piece->jewelSlots)
      if (socket.jewel) add(*socket.jewel);
  }
  return prices;
}

engine::Routine ProposeUpgrades(std::shared_ptr<Character> hero) {
  QxEquipment_AutoUpgradeSetupRequest request;
  request.heroID = hero->uniqueID;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply || !reply->success) co_return Proposals::ShowFailure(reply.result);
  if (reply->proposedEquipmentUpgrades.empty() && reply->proposedJewelUpgrades.empty())
    co_return Proposals::Say("equipment_inventory_auto_upgrade_no_proposed_upgrades");
  ScreenDirector::Director().PushDialogWithKey("AutoUpgradeEquipmentAndJewelsConfirmDialog",
                                               [reply](AutoUpgradeEquipmentAndJewelsConfirmDialogController& dialog) {
                                                 dialog.SetData(reply->proposedEquipmentUpgrades,
                                                                reply->proposedJewelUpgrades);
                                               });
}

template <class Item>
AccountCurrencyData PriceOf(const Item& item, std::int32_t level) {
  AccountCurrencyData price;
  if (level > item.level) price.alterCurrency(item.GetUpgradeCurrency(), item.UpgradePriceTo(level));
  return price;
}

/// Returns what the upgrade improves, such as "Critical chance +11% > +12%".
template <class Item>
std::string GainOf(const Item& item, std::int32_t level) {
  Item upgraded = item;
  upgraded.level = level;
  upgraded.Grow();
  const EquipmentStat& stat = item.primaryStat;
  std::string text;
  if (stat.equipmentStatType != QxEquipment_StatType::ability)
    text = Localized("statname_" + std::string(convertToString(stat.targetStat, statTypeMembers))) + ' ' +
           stat.getStatText() + " > " + upgraded.primaryStat.getStatText();
  if (const auto ability = ReachedAbilityUpgrade(item.abilityKey, level))
    text += (text.empty() ? "" : "\n") + Localized(Definitions::Load<AbilityXML>(item.abilityKey)->Name) + ": " +
            ability->getName();
  return text;
}

}  // namespace

bool CanAffordAnUpgrade(const Character& hero) {
  return std::ranges::any_of(CheapestUpgrades(hero), [](const auto& price) {
    return LocalPlayer().currency.getCurrency(price.first) >= price.second;
  });
}

void ShowAutoUpgradeEquipment(const std::shared_ptr<Character>& hero) {
  if (!hero) return;
  if (hero->GetEquipmentCount() == 0) return Proposals::Say("equipment_inventory_auto_upgrade_no_equipment");
  const auto prices = CheapestUpgrades(*hero);
  if (prices.empty()) return Proposals::Say("equipment_inventory_auto_upgrade_no_upgrades");
  const auto propose = [hero] { engine::Run(ProposeUpgrades(hero), &LocalPlayer()); };
  if (CanAffordAnUpgrade(*hero)) return propose();
  for (const auto& lacks : prices) {
    const auto goOn = [propose, lacks](bool bought) {
      if (!bought || LocalPlayer().currency.getCurrency(lacks.first) < lacks.second) return;
      CloseStoreContextualDialog();
      propose();
    };
    if (PresentStoreContextualDialogForCurrencyID(lacks.first, goOn)) return;
  }
  Proposals::Say("equipment_inventory_auto_upgrade_no_proposed_upgrades");
}

// --- cells ---

void AutoUpgradeEquipmentAndJewelsItemCell::Bind(engine::Binding& bind) {
  bind("equipmentVis", equipmentVis_);
  bind("upgradeButton", upgradeButton_);
  bind("upgradeButtonText", upgradeButtonText_, Need::Optional);
  bind("gainText", gainText_, Need::Optional);
  bind("jewels", jewelCells_, Need::Optional);
}

void AutoUpgradeEquipmentAndJewelsItemCell::OnCreated() {
  upgradeButton_->onChanged.Add([this](bool isOn) {
    isChosen_ = isOn;
    onChanged();
  });
  for (std::size_t i = 0; i < jewelCells_.size(); ++i)
    jewelCells_[i]->onChosen.Add([this, i](bool isOn) {
      if (i < chosen_.size()) chosen_[i] = isOn;
      onChanged();
    });
}

void AutoUpgradeEquipmentAndJewelsItemCell::SetData(std::shared_ptr<Equipment> piece,
                                                    const QxEquipment_AutoUpgradeInfo& upgrade, Upgrades jewels) {
  piece_ = std::move(piece);
  upgrade_ = upgrade;
  jewels_ = std::move(jewels);
  isChosen_ = piece_->level < upgrade.level;
  equipmentVis_->setEquipment(piece_);
  SafeSetActive(upgradeButton_, isChosen_);
  upgradeButton_->SetOn(isChosen_, false);
  NullSafeSetText(upgradeButtonText_, PriceOf(*piece_, upgrade.level).ToPriceString());
  NullSafeSetText(gainText_, isChosen_ ? GainOf(*piece_, upgrade.level) : "");
  chosen_.assign(jewels_.size(), true);
  for (std::size_t i = 0; i < jewelCells_.size(); ++i) {
    SafeSetActive(jewelCells_[i], i < jewels_.size());
    if (i >= jewels_.size()) continue;
    const auto jewel = LocalPlayer().getJewelByID(jewels_[i].equipmentID);
    jewelCells_[i]->Show(jewel, true, PriceOf(*jewel, jewels_[i].level).ToPriceString(),
                         GainOf(*jewel, jewels_[i].level));
  }
}

void AutoUpgradeEquipmentAndJewelsItemCell::AddChosen(Upgrades& pieces, Upgrades& jewels,
                                                      AccountCurrencyData& price) const {
  if (!piece_) return;
  if (isChosen_) {
    pieces.push_back(upgrade_);
    price += PriceOf(*piece_, upgrade_.level);
  }
  for (std::size_t i = 0; i < jewels_.size(); ++i) {
    const auto jewel = chosen_[i] ? LocalPlayer().getJewelByID(jewels_[i].equipmentID) : nullptr;
    if (!jewel) continue;
    jewels.push_back(jewels_[i]);
    price += PriceOf(*jewel, jewels_[i].level);
  }
}

// --- dialog ---

void AutoUpgradeEquipmentAndJewelsConfirmDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("proposedEquipments", cells_, Need::Required, 7);
  bind("confirmButton", confirmButton_);
  bind("priceText", priceText_, Need::Optional);
}

void AutoUpgradeEquipmentAndJewelsConfirmDialogController::OnCreated() {
  for (const auto& cell : cells_) {
    SafeSetActive(cell, false);
    cell->onChanged.Add([this] { Refresh(); });
  }
  confirmButton_->onClick.Add([this] { OnConfirmButtonClicked(); });
  Proposals::CloseWhenOver(*this);
}

void AutoUpgradeEquipmentAndJewelsConfirmDialogController::SetData(const Upgrades& pieces, const Upgrades& jewels) {
  std::unordered_map<QxGukey, Upgrades> byPiece;
  for (const QxEquipment_AutoUpgradeInfo& upgrade : jewels) {
    const auto jewel = LocalPlayer().getJewelByID(upgrade.equipmentID);
    if (!jewel || !jewel->IsEquipped()) continue;
    Upgrades& known = byPiece[jewel->equippedEquipmentID];
    if (std::ranges::find(known, upgrade.equipmentID, &QxEquipment_AutoUpgradeInfo::equipmentID) == known.end())
      known.push_back(upgrade);
  }
  std::map<QxEquipment_SlotType, QxEquipment_AutoUpgradeInfo> bySlot;
  for (const QxEquipment_AutoUpgradeInfo& upgrade : pieces)
    if (const auto piece = LocalPlayer().getEquipmentByID(upgrade.equipmentID, true); piece && piece->IsEquipped())
      bySlot[piece->slot] = upgrade;
  std::size_t next = 0;
  for (const auto& [slot, upgrade] : bySlot) {
    if (next == cells_.size()) break;
    SafeSetActive(cells_[next], true);
    cells_[next++]->SetData(LocalPlayer().getEquipmentByID(upgrade.equipmentID), upgrade, byPiece[upgrade.equipmentID]);
  }
  Refresh();
}

void AutoUpgradeEquipmentAndJewelsConfirmDialogController::Refresh() {
  Upgrades pieces, jewels;
  AccountCurrencyData price;
  for (const auto& cell : cells_) cell->AddChosen(pieces, jewels, price);
  const std::string costs = price.ToPriceString();
  NullSafeSetText(priceText_, Localized("equipment_inventory_auto_upgrade") + (costs.empty() ? "" : " ") + costs);
  confirmButton_->SetInteractable(!costs.empty());
}

void AutoUpgradeEquipmentAndJewelsConfirmDialogController::OnConfirmButtonClicked() {
  QxEquipment_UpgradeMultiEquipmentAndJewelsRequest request;
  AccountCurrencyData price;
  for (const auto& cell : cells_) cell->AddChosen(request.equipmentUpgrades, request.jewelUpgrades, price);
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult result, auto* response) {
    if (!response || !response->success) return Proposals::ShowFailure(result);
    Proposals::Finish("equipment_inventory_auto_upgrade", TutorialSignal::Kind::ItemUpgrade);
  });
}

}  // namespace corvane
