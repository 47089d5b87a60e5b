#pragma once

#include "ui/screens/BasicDialogController.h"

namespace corvane {

/// Asks the player to rate the game, and leads to its page in the store.
class RateGameDialogController final : public BasicDialogController {
 public:
  void BeginScreen() override;
  void DialogDidConfirm() override;
};

}  // namespace corvane
