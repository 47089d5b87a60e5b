#include "engine/Templates.h"
#include "features/hud/HudRows.h"
#include "features/vouchers/VoucherManager.h"
#include "features/vouchers/VoucherScreenDialogController.h"

namespace corvane {

void RegisterVouchers() {
  FeatureManager::Add<VoucherManager>();
  engine::Templates::Register<VoucherScreenDialogController>("Inbox");
  engine::Templates::Components<VoucherCountControl, VoucherPanel>();
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = 1,
                .unlockedBy = "main_hud_inbox_unlock",
                .icon = "HudInbox",
                .text = "hud_inbox",
                .sprite = "atlas-hud/inbox",
                .badge = "VoucherCountControl",
                .opens = "Inbox"});
}

}  // namespace corvane
