#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "account/FeatureManager.h"

namespace corvane {

class QxTextProperty;

/// Announcements of the server to all players: a message, and whether newer content is available.
class SystemMessageManager final : public FeatureManager {
 public:
  explicit SystemMessageManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Falls back to English, then to an empty text. `StickyMessageChangedMessage` is fired after changes.
  std::string SystemMessageForCurrentLocale() const;
  void UpdateSystemMessages(const std::vector<QxTextProperty>& byLocale);

  bool HasNewerContent() const;

 private:
  std::map<std::string, std::string> localizedSystemMessages_;
  std::int32_t lastKnownAssetBundleVersion_ = 0;
};

}  // namespace corvane
