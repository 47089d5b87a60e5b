#pragma once

#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// Makes a button block and unblock a player.
class IgnoreButton final : public engine::Component {
 public:
  void OnCreated() override;
  /// Hides the button for the player's own ID.
  void SetPlayer(const QxGukey& player);

 private:
  void Toggle();
  void RefreshBlockedText();

  QxGukey player_;
};

}  // namespace corvane
