/*
 * Tests the player's vouchers as the server sends, updates and reloads them. Vouchers arrive as
 * pushed messages or as items in JSON, and Order reduces the sorted list to a string of ids that
 * is easy to compare. The sort direction lives in the preferences and so outlasts a manager.
 */
#include "features/vouchers/VoucherManager.h"

#include "account/ServerTest.h"
#include "engine/files/Preferences.h"
#include "features/vouchers/Voucher.h"
#include "features/vouchers/events.h"
#include "foundation/Json.h"
#include "protocol/MessageJson.h"

namespace corvane {
namespace {

class VoucherManagerTest : public ServerTest {
 protected:
  VoucherManagerTest() {
    // Has to come before the manager is made, because a new manager reads its direction from here.
    engine::Preferences::Delete("Inbox_options");
    features = {FeatureManager::Make<VoucherManager>};
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    account().LocalPlayerDidLogin();
  }
  VoucherManager& vouchers() { return account().Get<VoucherManager>(); }
  // The expiration is given in hours from noon; a negative number makes a voucher that has already
  // expired.
  QxItem_VoucherItem Make(std::uint64_t id, int hours) const {
    QxItem_VoucherItem voucher;
    voucher.type = QxItem_InventoryType::Voucher;
    voucher.uniqueID = Key(id);
    voucher.expirationTime = noon + TimeSpan::FromHours(hours);
    return voucher;
  }
  void Give(const QxItem_VoucherItem& voucher) {
    QxVoucher_UpdateMessage message;
    message.voucher = voucher;
    Push(message);
  }
  std::string Order() {
    std::string ids;
    for (const auto& voucher : vouchers().GetOrderedVouchers()) ids += std::to_string(voucher->uniqueID.c1);
    return ids;
  }
};

TEST_F(VoucherManagerTest, VouchersAreSortedByExpiration) {
  int changes = 0;
  const auto counted = EventManager::Listen<VoucherDataChangeMessage>([&](const auto&) { ++changes; });
  Give(Make(3, 3));
  Give(Make(2, 3));
  Give(Make(4, 1));
  Give(Make(5, -1));  // expired
  QxItem_AddMessage item;
  item.itemJson = WriteRecord(Make(1, 4)).ToJson();
  Push(item);
  // Voucher 4 expires after 1 hour, 2 and 3 after 3, and 1 after 4. The tie goes to the lower id
  // although 3 arrived first, and the expired 5 is left out.
  EXPECT_EQ(Order(), "4231");
  // The same id replaces the voucher and moves it: 3 now expires after 2 hours and passes 2.
  Give(Make(3, 2));
  EXPECT_EQ(Order(), "4321");
  // Six messages were pushed, but only five changes are announced.
  EXPECT_EQ(changes, 5);

  // Nothing is stored until the player changes the direction.
  EXPECT_FALSE(engine::Preferences::Has("Inbox_options"));
  vouchers().ReverseSortDirection();
  EXPECT_EQ(Order(), "1234");
  EXPECT_EQ(engine::Preferences::GetString("Inbox_options"), R"({"sort_dir":-1})");
  EXPECT_EQ(VoucherManager(account()).SortDirection(), VoucherManager::Descending);
  vouchers().RemoveVoucherByID(Key(3));
  EXPECT_EQ(Order(), "124");
  // Removing an unknown id is logged and leaves the list as it is.
  vouchers().RemoveVoucherByID(Key(3));
  EXPECT_TRUE(log.Contain("attempt to remove nonexistent voucher id"));
  EXPECT_EQ(changes, 6);
}

TEST_F(VoucherManagerTest, VouchersAreReplacedWhenLoadedAgain) {
  Give(Make(1, 1));
  std::string told;
  vouchers().LoadVoucherInformation([&](bool success) { told += success ? '+' : '-'; });
  // The list is emptied when the request is made, not when the answer comes.
  EXPECT_EQ(Order(), "");
  driver.Step();
  // Requests are answered in order, so the one from the login has to go first; it must not call
  // the callback of the second.
  Answer<QxVoucher_VoucherDataRequest>(QxVoucher_VoucherDataResponse());  // the request of the login
  QxVoucher_UpdateMessage message;
  message.voucher = Make(2, 1);
  // Sent between the two answers, this voucher must survive the second one, even though that
  // response is empty.
  peer.Send(message);
  Answer<QxVoucher_VoucherDataRequest>(QxVoucher_VoucherDataResponse());
  StepUntil([&] { return told == "+"; });
  EXPECT_EQ(Order(), "2");
}

}  // namespace
}  // namespace corvane
