#pragma once

#include <vector>

#include "features/vouchers/VoucherCell.h"
#include "ui/controls/CountControl.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

/// The number of waiting vouchers, from friends or others.
class VoucherCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  bool isSocial_ = false;
};

/// A list of vouchers that can be claimed one by one or all at once.
class VoucherPanel final : public engine::Component, public CellsOf<VoucherCell> {
 public:
  static constexpr std::int32_t DEFAULT_VOUCHER_DISPLAY_LENGTH_MAX = 64;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { RefreshDisplay(); }

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(VoucherCell& cell, int index) override;
  void RefreshDisplay();
  /// Delayed, because often many vouchers change at once.
  engine::Routine RefreshSoon();
  void ReverseVoucherOrder();

  std::vector<VoucherManager::Record> vouchers_;
  bool isSocial_ = false;
  bool hasChanged_ = false;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<engine::Button> redeemAllButton_;
  engine::Ref<engine::Text> overflowMessageText_, sortDirectionText_;
};

/// "Inbox": all unclaimed vouchers.
class VoucherScreenDialogController final : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  engine::Ref<engine::Button> refreshButton_;
};

}  // namespace corvane
