#pragma once

#include "account/FeatureManager.h"

namespace corvane {

/// Turns what the player has done into lines of the chat. Features tell their news by events of their own and know
/// nothing of the chat.
class ChatNews final : public FeatureManager {
 public:
  explicit ChatNews(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;
};

}  // namespace corvane
