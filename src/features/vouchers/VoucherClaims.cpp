#include "features/vouchers/VoucherClaims.h"

#include "account/ClientAccountData.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/vouchers/VoucherContent.h"
#include "features/vouchers/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

using Record = VoucherManager::Record;

/// Tells the player that a voucher cannot be claimed yet, for example before a festival.
void TellWhatIsAwaited(const std::string& key) {
  const Row festival = GameData::Current().festivalsData.Find(key);
  TellPlayer("voucher_not_currently_redeemable_title",
             Localized("voucher_not_currently_redeemable_msg",
                       {festival ? Localized(festival.GetOr("titleSingular", key)) : key}));
}

/// Claims vouchers and calls back after success. They stay in the inbox until then.
void Send(const std::vector<Record>& vouchers, std::function<void(const QxVoucher_RedeemResponse&)> opened) {
  std::vector<QxGukey> ids;
  for (const Record& voucher : vouchers) ids.push_back(voucher->uniqueID);
  if (ids.empty()) return;
  QxVoucher_RedeemRequest request;
  request.uniqueIDs = ids;
  CommsManager::Instance().Request(
      std::move(request), {.timeout = 10},
      [ids = std::move(ids), opened = std::move(opened)](ResponseResult, const QxVoucher_RedeemResponse* response) {
        if (!response)
          return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("giftbox_claim_error_message", true);
        auto& manager = LocalPlayer().Get<VoucherManager>();
        if (response->success && !response->currentlyUnredeemableVouchers.empty()) {
          // If others were opened, the message would seem to be about them.
          if (response->currentlyUnredeemableVouchers.size() == ids.size())
            TellWhatIsAwaited(response->currentlyUnredeemableVouchers.front());
          return manager.LoadVoucherInformation();
        }
        if (!response->success || response->uniqueIDs.empty()) {
          EventManager::Fire(VoucherRedeemFailureMessage());
          TellPlayer("giftbox_claim_error_title", "giftbox_claim_error_message");
          return manager.LoadVoucherInformation();
        }
        opened(*response);
        for (const QxGukey& id : ids) manager.RemoveVoucherByID(id);
      });
}

void ShowWhatWasIn(const VoucherContent& content, const QxGukey& id) {
  QxReward_RewardDefinition reward = content.reward;
  for (auto& hero : reward.heroRewards) hero.uniqueID = id;
  for (auto& piece : reward.equipmentRewards) piece.uniqueID = id;
  for (auto& jewel : reward.jewelRewards) jewel.uniqueID = id;
  ScreenDirector::Director().PushDialogWithKey(
      "ItemRewardDialog", [reward](ItemRewardDialog& dialog) { dialog.show(reward, ItemRewardDialogStyle::Voucher); });
}

void Open(const Record& voucher) {
  Send({voucher}, [voucher](const QxVoucher_RedeemResponse& response) {
    ShowWhatWasIn(VoucherContent(*voucher), response.uniqueIDs.front());
  });
}

}  // namespace

void ClaimVoucher(const Record& voucher) {
  const VoucherContent content(*voucher);
  if (content.inventory != QxItem_InventoryType::Unknown)
    return BuyInventoryCapacityDialogPresenter::ConsiderPresentBuyInventoryDialog(
        content.inventory, voucher->itemQuantity, [voucher] { Open(voucher); });
  if (voucher->voucherType != QxVoucher_VoucherType::SpecialPerk) return Open(voucher);
  // Ask first, because the time of the perk starts immediately.
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "voucher_redeem_confirm_title",
       .message = Localized("voucher_redeem_confirm_message", {content.name}),
       .onConfirmed = [voucher] { Open(voucher); },
       .showsCancelButton = true,
       .confirmButtonTitle = "voucher_redeem_confirm_button_confirm",
       .cancelButtonTitle = "voucher_redeem_confirm_button_cancel"});
}

void ClaimVouchers(const std::vector<Record>& vouchers) {
  Send(vouchers, [](const auto&) {});
}

}  // namespace corvane
