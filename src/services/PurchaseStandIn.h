#pragma once

#include "engine/device/PurchaseService.h"

namespace corvane {

/// Replaces a phone's store. Asks in a dialog, charges no money, and creates receipts that the realm accepts. Like real
/// stores, it reports paid purchases after a restart until they are confirmed.
class PurchaseStandIn final : public engine::PurchaseService {
 public:
  void Register(const std::vector<std::string>& productIDs, Listener listener) override;
  void Buy(const std::string& productID, const std::string& buyer) override;
  void Confirm(const std::string& transactionID) override;

 private:
  void Pay(const std::string& productID, const std::string& buyer);
  Listener listener_;
};

}  // namespace corvane
