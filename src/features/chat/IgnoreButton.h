#pragma once

#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace corvane {

/// On a button: the player does not want to hear somebody, or again after all.
class IgnoreButton final : public engine::Component {
 public:
  void OnCreated() override;
  /// Hidden for the player's own id.
  void SetPlayer(const QxGukey& player);

 private:
  void Toggle();
  void RefreshBlockedText();

  QxGukey player_;
};

}  // namespace corvane
