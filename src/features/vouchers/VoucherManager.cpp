#include "features/vouchers/VoucherManager.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "engine/files/Preferences.h"
#include "features/vouchers/Voucher.h"
#include "features/vouchers/events.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"

namespace corvane {
namespace {

constexpr const char* Options = "Inbox_options";
constexpr const char* SortDir = "sort_dir";

VoucherManager::VouchersSortDirection StoredDirection() {
  std::int32_t stored = VoucherManager::Ascending;
  const std::string options = engine::Preferences::GetString(Options);
  if (!options.empty()) Logger::Guard([&] { stored = JsonObject::Parse(options).GetOr(SortDir, stored); });
  return stored == VoucherManager::Descending ? VoucherManager::Descending : VoucherManager::Ascending;
}

}  // namespace

VoucherManager::VoucherManager(ClientAccountData&) : direction_(StoredDirection()) {
  InventoryItem::AddKind(QxItem_InventoryType::Voucher, &Voucher::fromInventoryItem);
}

void VoucherManager::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxVoucher_UpdateMessage>(
      [this](const auto& message) { AddVoucher(std::make_shared<QxItem_VoucherItem>(message.voucher)); }));
  LoadVoucherInformation();
}

bool VoucherManager::TakeItem(const std::shared_ptr<InventoryItem>& item) {
  const auto* voucher = dynamic_cast<const Voucher*>(item.get());
  if (voucher) AddVoucher(voucher->record);
  return voucher != nullptr;
}

void VoucherManager::LoadVoucherInformation(std::function<void(bool)> callback) {
  ClearVouchers();  // all vouchers arrive again before the answer
  isComplete_ = false;
  const auto take = [this, callback = std::move(callback)](ResponseResult result, const auto* response) {
    isComplete_ = response && response->success;
    if (response) EventManager::Fire(VoucherDataChangeMessage());
    if (callback) callback(isComplete_);
    const auto askAgain = [this] {
      if (!isComplete_) LoadVoucherInformation();
    };
    if (result == ResponseResult::FAILURE) AskAgainLater(*this, askAgain);
  };
  CommsManager::Instance().Request(QxVoucher_VoucherDataRequest(), {.shield = TapShieldType::None}, Bound(this, take));
}

void VoucherManager::AddVoucher(Record voucher) {
  if (voucher->expirationTime < ClientTime::CurrentTime())
    return Logger::Log("expired voucher " +
                       std::to_string(TimeTools::GetUnixTimeStampUTCSeconds(voucher->expirationTime)));
  const QxGukey id = voucher->uniqueID;
  vouchers_[id] = std::move(voucher);
  ordered_.clear();
  EventManager::Fire(VoucherDataChangeMessage());
}

void VoucherManager::RemoveVoucherByID(const QxGukey& id) {
  if (vouchers_.erase(id) == 0)
    return Logger::Warning("attempt to remove nonexistent voucher id", Logger::LocalAndRemote,
                           {{"voucherID", id.ToString()}});
  ordered_.clear();
  EventManager::Fire(VoucherDataChangeMessage());
}

void VoucherManager::ClearVouchers() {
  vouchers_.clear();
  ordered_.clear();
}

const std::vector<VoucherManager::Record>& VoucherManager::GetOrderedVouchers() const {
  if (ordered_.size() == vouchers_.size()) return ordered_;
  for (const auto& [id, voucher] : vouchers_) ordered_.push_back(voucher);
  const auto key = [](const Record& voucher) {
    return std::tuple(voucher->expirationTime, voucher->uniqueID.c0, voucher->uniqueID.c1);
  };
  std::ranges::sort(ordered_, {}, key);
  if (direction_ == Descending) std::ranges::reverse(ordered_);
  return ordered_;
}

void VoucherManager::ReverseSortDirection() {
  direction_ = direction_ == Ascending ? Descending : Ascending;
  std::ranges::reverse(ordered_);
  engine::Preferences::SetString(Options, R"({"sort_dir":)" + std::to_string(direction_) + '}');
}

bool VoucherManager::IsSocialVoucher(const QxItem_VoucherItem& voucher) {
  return voucher.voucherType == QxVoucher_VoucherType::FriendGift;
}

void VoucherManager::DEBUG_Print() const {
  Logger::Log(std::to_string(vouchers_.size()) + " vouchers:");
  for (const auto& [id, voucher] : vouchers_) {
    Logger::Log("key " + id.ToString());
    Logger::Log("voucher " + voucher->ToString());
  }
  Logger::Log("end of vouchers");
}

}  // namespace corvane
