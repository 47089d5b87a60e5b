#pragma once

#include <cstdint>

#include "account/FeatureManager.h"

namespace corvane {

/// What the server announces to everybody: so far, that there is newer content.
class SystemMessageManager final : public FeatureManager {
 public:
  explicit SystemMessageManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
  bool HasNewerContent() const;

 private:
  std::int32_t lastKnownAssetBundleVersion_ = 0;
};

}  // namespace corvane
