#pragma once

#include "account/FeatureManager.h"

namespace corvane {

/// Announces the player's achievements in the chat. Other features only fire events and do not know the chat.
class ChatNews final : public FeatureManager {
 public:
  explicit ChatNews(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
};

}  // namespace corvane
