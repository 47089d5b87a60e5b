#include "features/equipment/AutoEquip.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/Gold.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/equipment/Proposals.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/EquipmentVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

static engine::Routine ProposePieces(std::shared_ptr<Character> hero) {
  QxEquipment_AutoEquipSetupRequest request;
  request.heroID = hero->uniqueID;
  const auto reply = co_await AskAcrossReconnects(std::move(request));
  if (!reply || !reply->success) co_return Proposals::ShowFailure(reply.result);
  if (reply->proposedEquipment.empty()) co_return Proposals::Say("equipment_inventory_auto_equip_no_equipment");
  ScreenDirector::Director().PushDialogWithKey("AutoEquip", [hero, reply](AutoEquipConfirmDialogController& dialog) {
    dialog.SetData(hero, reply->proposedEquipment);
  });
}

void ShowAutoEquip(const std::shared_ptr<Character>& hero) {
  if (hero) engine::Run(ProposePieces(hero), &LocalPlayer());
}

// --- cells ---

void AutoEquipConfirmItemCell::Bind(engine::Binding& bind) {
  bind("currentVis", currentVis_);
  bind("equipmentVis", equipmentVis_);
  bind("swapButton", swapButton_);
  bind("deleteButton", deleteButton_);
  bind("equipButton", equipButton_);
  bind("swapButtonText", swapButtonText_, Need::Optional);
  bind("equippedText", equippedText_, Need::Optional);
  bind("jewels", jewelCells_, Need::Optional);
}

void AutoEquipConfirmItemCell::OnCreated() {
  const auto wire = [this](const engine::Ref<engine::Toggle>& toggle, Action action) {
    toggle->onChanged.Add([this, action](bool isOn) { Choose(isOn ? action : Action::Cancel); });
  };
  wire(swapButton_, Action::Swap);
  wire(deleteButton_, Action::Delete);
  wire(equipButton_, Action::Equip);
  for (std::size_t i = 0; i < jewelCells_.size(); ++i)
    jewelCells_[i]->onChosen.Add([this, i](bool isOn) {
      if (i < chosen_.size()) chosen_[i] = isOn;
      onChanged();
    });
}

void AutoEquipConfirmItemCell::SetData(std::shared_ptr<Equipment> worn, std::shared_ptr<Equipment> proposed,
                                       std::vector<std::shared_ptr<Jewel>> jewels) {
  proposed_ = std::move(proposed);
  jewels_ = std::move(jewels);
  equipmentVis_->setEquipment(proposed_);
  SafeSetActive(equippedText_, proposed_->IsEquipped());
  ShowWorn(std::move(worn));

  chosen_.assign(jewels_.size(), false);
  for (std::size_t i = 0; i < jewelCells_.size(); ++i) {
    const auto jewel = i < jewels_.size() ? jewels_[i] : nullptr;
    SafeSetActive(jewelCells_[i], jewel != nullptr);
    if (!jewel) continue;
    const bool canGoIn = !jewel->IsEquipped() && i < proposed_->jewelSlots.size() && !proposed_->jewelSlots[i].jewel;
    chosen_[i] = canGoIn;
    jewelCells_[i]->Show(jewel, canGoIn, canGoIn ? Localized("equipment_set_in") : "");
  }
}

void AutoEquipConfirmItemCell::ShowWorn(std::shared_ptr<Equipment> worn) {
  worn_ = std::move(worn);
  const bool isWorn = proposed_->IsEquipped();
  const bool isPrecious = worn_ && (worn_->IsArtifact() || !worn_->abilityKey.empty());
  currentVis_->setEquipment(worn_);
  SafeSetActive(swapButton_, !isWorn && worn_);
  SafeSetActive(deleteButton_, !isWorn && worn_ && !isPrecious);
  SafeSetActive(equipButton_, !isWorn && !worn_);
  if (worn_)
    NullSafeSetTextFromLoc(swapButtonText_, "equipment_inventory_auto_equip_swap_with_cost",
                           {Localized("icon_soft_currency"), static_cast<std::int64_t>(worn_->UnequipPrice())});
  action_ = isWorn ? Action::Cancel : !worn_ ? Action::Equip : isPrecious ? Action::Swap : Action::Delete;
  ShowAction();
}

void AutoEquipConfirmItemCell::Choose(Action action) {
  action_ = action;
  ShowAction();
  onChanged();
}

void AutoEquipConfirmItemCell::ShowAction() {
  swapButton_->SetOn(action_ == Action::Swap, false);
  deleteButton_->SetOn(action_ == Action::Delete, false);
  equipButton_->SetOn(action_ == Action::Equip, false);
}

std::map<std::int32_t, QxGukey> AutoEquipConfirmItemCell::ChosenJewels() const {
  std::map<std::int32_t, QxGukey> chosen;
  if (!proposed_ || (action_ == Action::Cancel && proposed_ != worn_)) return chosen;
  for (std::size_t i = 0; i < chosen_.size(); ++i)
    if (chosen_[i]) chosen[static_cast<std::int32_t>(i)] = jewels_[i]->uniqueID;
  return chosen;
}

// --- dialog ---

void AutoEquipConfirmDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("proposedEquipment", cells_, Need::Required, 7);
  bind("confirmButton", confirmButton_);
  bind("undeadConfirmButton", undeadConfirmButton_);
  bind("priceText", priceText_, Need::Optional);
  bind("undeadPriceText", undeadPriceText_, Need::Optional);
}

void AutoEquipConfirmDialogController::OnCreated() {
  for (const auto& cell : cells_) {
    SafeSetActive(cell, false);
    cell->onChanged.Add([this] { Refresh(); });
  }
  confirmButton_->onClick.Add([this] { OnConfirmButtonClicked(); });
  undeadConfirmButton_->onClick.Add([] { PresentStoreContextualDialogForCurrencyID(gold); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { Refresh(); });
  Proposals::CloseWhenOver(*this);
}

void AutoEquipConfirmDialogController::SetData(std::shared_ptr<Character> hero,
                                               const std::vector<QxEquipment_AutoEquipInfo>& proposed) {
  hero_ = std::move(hero);
  std::map<QxEquipment_SlotType, std::pair<std::shared_ptr<Equipment>, std::vector<std::shared_ptr<Jewel>>>> pieces;
  std::vector<QxGukey> taken;  // each jewel can be suggested only once
  for (const QxEquipment_AutoEquipInfo& info : proposed) {
    const auto piece = LocalPlayer().getEquipmentByID(info.equipmentID, true);
    if (!piece) continue;
    std::vector<std::shared_ptr<Jewel>> jewels;
    for (const QxGukey& id : info.jewelIDs) {
      const bool isNew = !id.IsEmpty() && std::ranges::count(taken, id) == 0;
      jewels.push_back(isNew ? LocalPlayer().getJewelByID(id) : nullptr);
      taken.push_back(id);
    }
    pieces[piece->slot] = {piece, std::move(jewels)};
  }
  std::size_t next = 0;
  for (auto& [slot, proposal] : pieces) {
    if (next == cells_.size()) break;
    SafeSetActive(cells_[next], true);
    cells_[next++]->SetData(hero_->getEquipmentInSlot(slot), proposal.first, std::move(proposal.second));
  }
  for (; next < cells_.size(); ++next) SafeSetActive(cells_[next], false);
  Refresh();
}

std::int64_t AutoEquipConfirmDialogController::Price() const {
  std::int64_t price = 0;
  for (const auto& cell : cells_)
    if (cell->GetAction() == Action::Swap) price += cell->Worn()->UnequipPrice();
  return price;
}

void AutoEquipConfirmDialogController::Refresh() {
  const std::int64_t price = Price();
  const bool canPay = HasGold(price);
  for (const auto& text : {priceText_, undeadPriceText_})
    NullSafeSetTextFromLoc(text,
                           price < 1 ? "equipment_inventory_auto_equip" : "equipment_inventory_auto_equip_with_cost",
                           {Localized("icon_soft_currency"), price});
  SafeSetActive(confirmButton_, canPay);
  SafeSetActive(undeadConfirmButton_, !canPay);
  confirmButton_->SetInteractable(std::ranges::any_of(cells_, [](const auto& cell) {
    return cell->Proposed() && (cell->GetAction() != Action::Cancel || !cell->ChosenJewels().empty());
  }));
}

void AutoEquipConfirmDialogController::OnConfirmButtonClicked() {
  if (!HasGold(Price())) return;
  const auto destroys = [](const auto& cell) { return cell->GetAction() == Action::Delete; };
  if (std::ranges::none_of(cells_, destroys)) return TakeOffFirst();
  const bool losesLegendary = std::ranges::any_of(cells_, [&](const auto& cell) {
    return destroys(cell) && cell->Worn()->rarity == QxEquipment_Rarity::Legendary;
  });
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "equipment_inventory_auto_equip_destroy_title",
       .message = (losesLegendary ? Localized("label_sell_item_multi_legendary") + '\n' : "") +
                  Localized("equipment_inventory_auto_equip_destroy_message"),
       .onConfirmed = Bound(this, [this] { TakeOffFirst(); }),
       .showsCancelButton = true,
       .confirmButtonTitle = "equipment_inventory_auto_equip_destroy_confirm_button",
       .cancelButtonTitle = "equipment_inventory_auto_equip_destroy_cancel_button"});
}

void AutoEquipConfirmDialogController::TakeOffFirst() {
  QxHero_UnequipEquipmentMultiRequest request;
  request.heroId = hero_->uniqueID;
  for (const auto& cell : cells_)
    if (cell->GetAction() == Action::Swap) request.equipmentIds.push_back(cell->Worn()->uniqueID);
  if (request.equipmentIds.empty()) return DoEquip();
  CommsManager::Instance().Request(
      std::move(request), {},
      Bound(this, [this](ResponseResult result, QxHero_UnequipEquipmentMultiResponse* response) {
        if (!response || !response->success) return Proposals::ShowFailure(result);
        // The player has paid for this part. If the rest fails, only that is repeated.
        for (const auto& cell : cells_)
          if (cell->GetAction() == Action::Swap) cell->TakenOff();
        Refresh();
        DoEquip();
      }));
}

void AutoEquipConfirmDialogController::DoEquip() {
  QxHero_EquipEquipmentMultiRequest request;
  request.heroId = hero_->uniqueID;
  for (const auto& cell : cells_) {
    const auto& piece = cell->Proposed();
    if (!piece) continue;
    if (cell->GetAction() != Action::Cancel) {
      QxHero_EquipEquipmentRecord& record = request.equipRecords.emplace_back();
      record.equipmentId = piece->uniqueID;
      record.slot = piece->slot;
      record.destroyConfirmed = cell->GetAction() == Action::Delete;
    }
    for (const auto& [socket, jewelID] : cell->ChosenJewels()) {
      QxHero_EquipJewelRecord& record = request.jewelRecords.emplace_back();
      record.equipmentID = piece->uniqueID;
      record.jewelID = jewelID;
      record.slot = socket;
    }
  }
  if (request.equipRecords.empty() && request.jewelRecords.empty()) return;
  CommsManager::Instance().Request(
      std::move(request), {}, [](ResponseResult result, QxHero_EquipEquipmentMultiResponse* response) {
        if (!response || !response->success) return Proposals::ShowFailure(result);
        Proposals::Finish("equipment_inventory_auto_equip", TutorialSignal::Kind::ItemEquip);
      });
}

}  // namespace corvane
