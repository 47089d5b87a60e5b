#include "features/store/StoreManager.h"
#include "features/store/VoucherManager.h"

namespace corvane {

void RegisterStore() {
  FeatureManager::Add<StoreManager>();
  FeatureManager::Add<VoucherManager>();
  ConditionsChecker::Add(StoreManager::Conditions());
}

}  // namespace corvane
