#pragma once

#include <string>
#include <vector>

#include "ui/controls/CountControl.h"

namespace corvane {

/// Counts new offers, either from a list or from the categories of a shop.
class StoreOfferNewCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

  std::vector<std::string> offerIDs;
  std::vector<std::string> categoryNames;

 private:
  std::string storeKey_;
  bool countsWholeShop_ = false;
};

}  // namespace corvane
