#include "features/vouchers/VoucherScreenDialogController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/vouchers/VoucherClaims.h"
#include "features/vouchers/events.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "session/Session.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using enum engine::Need;

// --- badge ---

void VoucherCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("isSocial", isSocial_);
}

std::int32_t VoucherCountControl::GetCount() {
  if (!Session::Current().HasLocalPlayer()) return 0;
  return static_cast<std::int32_t>(
      std::ranges::count_if(LocalPlayer().Get<VoucherManager>().GetOrderedVouchers(),
                            [this](const auto& its) { return VoucherManager::IsSocialVoucher(*its) == isSocial_; }));
}

// --- list ---

void VoucherPanel::Bind(engine::Binding& bind) {
  bind.Value("isSocial", isSocial_);
  if (isSocial_)
    bind.List("scrollView", scrollView_).Cells<GiftVoucherCell>(this);
  else
    bind.List("scrollView", scrollView_).Cells<VoucherCell>(this);
  bind("redeemAllButton", redeemAllButton_, Optional);
  bind("overflowMessageText", overflowMessageText_, Optional);
  bind("sortDirectionText", sortDirectionText_, Optional);
  bind.Action(
      "ReverseVoucherOrder", [this] { ReverseVoucherOrder(); }, Optional);
}

void VoucherPanel::OnCreated() {
  if (redeemAllButton_) redeemAllButton_->onClick.Add([this] { ClaimVouchers(vouchers_); });
  Listen<VoucherDataChangeMessage>([this](const auto&) {
    if (ActiveAndEnabled() && !std::exchange(hasChanged_, true)) Run(RefreshSoon());
  });
}

engine::Routine VoucherPanel::RefreshSoon() {
  co_await engine::NextFrame();
  RefreshDisplay();
}

int VoucherPanel::NumberOfCellsInTable() {
  const std::int32_t most =
      GameData::Current().gameDefs.GetOr("voucher_display_length_max", DEFAULT_VOUCHER_DISPLAY_LENGTH_MAX);
  return std::min(std::max(most, 0), static_cast<std::int32_t>(vouchers_.size()));
}

void VoucherPanel::ConfigureCellForIndex(VoucherCell& cell, int index) {
  cell.SetVoucher(vouchers_.at(static_cast<std::size_t>(index)));
}

void VoucherPanel::RefreshDisplay() {
  hasChanged_ = false;
  if (!Session::Current().HasLocalPlayer()) return;
  const auto& manager = LocalPlayer().Get<VoucherManager>();
  vouchers_.clear();
  std::ranges::copy_if(manager.GetOrderedVouchers(), std::back_inserter(vouchers_),
                       [this](const auto& its) { return VoucherManager::IsSocialVoucher(*its) == isSocial_; });
  const auto count = static_cast<std::int32_t>(vouchers_.size());
  const std::int32_t shown = NumberOfCellsInTable();
  SafeSetActive(overflowMessageText_, count > shown);
  NullSafeSetTextFromLoc(overflowMessageText_, "giftbox_overflow_header", {shown, count});
  NullSafeSetTextFromLoc(sortDirectionText_, manager.SortDirection() == VoucherManager::Ascending
                                                 ? "inbox_sorting_direction_expiresFirst"
                                                 : "inbox_sorting_direction_expiresLast");
  if (redeemAllButton_) redeemAllButton_->SetInteractable(count > 0);
  scrollView_->RecreateAllCells();
}

void VoucherPanel::ReverseVoucherOrder() {
  LocalPlayer().Get<VoucherManager>().ReverseSortDirection();
  RefreshDisplay();
  scrollView_->ScrollToIndex(0);
}

// --- dialog ---

void VoucherScreenDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("refreshButton", refreshButton_, Optional);
}

void VoucherScreenDialogController::OnCreated() {
  Listen<VoucherRedeemFailureMessage>([this](const auto&) { DialogDidCancel(); });
  if (!refreshButton_) return;
  refreshButton_->onClick.Add([this] {
    refreshButton_->SetInteractable(false);
    LocalPlayer().Get<VoucherManager>().LoadVoucherInformation(
        Bound(this, [this](bool) { refreshButton_->SetInteractable(true); }));
  });
}

/// If loading fails, the inbox must not look empty.
void VoucherScreenDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  if (!Session::Current().HasLocalPlayer() || LocalPlayer().Get<VoucherManager>().IsComplete()) return;
  LocalPlayer().Get<VoucherManager>().LoadVoucherInformation(
      Bound(this, [this, waiting = Director().RequestWaitingShield()](bool success) {
        if (success) return;
        DialogDidCancel();
        if (CommsManager::Instance().IsConnected()) TellFailure(ResponseResult::FAILURE, nullptr);
      }));
}

}  // namespace corvane
