#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "account/FeatureManager.h"

namespace corvane {

class QxTextProperty;

/// What the server announces to everybody: a message, and that there is newer content.
class SystemMessageManager final : public FeatureManager {
 public:
  explicit SystemMessageManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Or in English; empty when there is none. `StickyMessageChangedMessage` tells of another one.
  std::string SystemMessageForCurrentLocale() const;
  void UpdateSystemMessages(const std::vector<QxTextProperty>& byLocale);

  bool HasNewerContent() const;

 private:
  std::map<std::string, std::string> localizedSystemMessages_;
  std::int32_t lastKnownAssetBundleVersion_ = 0;
};

}  // namespace corvane
